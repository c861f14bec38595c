import { searchKey } from '~/core/utils/search'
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

export function capitalFirst(province: string, cities: readonly ListingLocation[]): ListingLocation[] {
  const capitalName = CAPITALS.find(([name]) => searchKey(name) === searchKey(province))?.[1]
  const capital = capitalName && cities.find(city => searchKey(city.name) === searchKey(capitalName))
  return capital ? [capital, ...cities.filter(city => city !== capital)] : [...cities]
}
