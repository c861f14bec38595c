import type { ListingLocation } from './listing_models'

const CAPITALS: [province: string, capital: string][] = [
  ['آذربایجان شرقی', 'تبریز'],
  ['آذربایجان غربی', 'ارومیه'],
  ['اردبیل', 'اردبیل'],
  ['اصفهان', 'اصفهان'],
  ['البرز', 'کرج'],
  ['ایلام', 'ایلام'],
  ['بوشهر', 'بوشهر'],
  ['تهران', 'تهران'],
  ['چهارمحال و بختیاری', 'شهرکرد'],
  ['خراسان جنوبی', 'بیرجند'],
  ['خراسان رضوی', 'مشهد'],
  ['خراسان شمالی', 'بجنورد'],
  ['خوزستان', 'اهواز'],
  ['زنجان', 'زنجان'],
  ['سمنان', 'سمنان'],
  ['سیستان و بلوچستان', 'زاهدان'],
  ['فارس', 'شیراز'],
  ['قزوین', 'قزوین'],
  ['قم', 'قم'],
  ['کردستان', 'سنندج'],
  ['کرمان', 'کرمان'],
  ['کرمانشاه', 'کرمانشاه'],
  ['کهگیلویه و بویراحمد', 'یاسوج'],
  ['گلستان', 'گرگان'],
  ['گیلان', 'رشت'],
  ['لرستان', 'خرم‌آباد'],
  ['مازندران', 'ساری'],
  ['مرکزی', 'اراک'],
  ['هرمزگان', 'بندرعباس'],
  ['همدان', 'همدان'],
  ['یزد', 'یزد'],
]

/** Without the ways in which one Persian name is written differently: Arabic letters, vowel marks, joiners, blanks. */
function normalize(name: string): string {
  return name
    .replaceAll('\u064a', '\u06cc')
    .replaceAll('\u0643', '\u06a9')
    .replace(/[\u064b-\u065f]|[\u200c\u200e\u200f\s]/g, '')
    .toLowerCase()
}

export function locationMatches(name: string, query: string): boolean {
  return normalize(name).includes(normalize(query))
}

export function capitalFirst(province: string, cities: readonly ListingLocation[]): ListingLocation[] {
  const capitalName = CAPITALS.find(([name]) => normalize(name) === normalize(province))?.[1]
  const capital = capitalName && cities.find(city => normalize(city.name) === normalize(capitalName))
  return capital ? [capital, ...cities.filter(city => city !== capital)] : [...cities]
}
