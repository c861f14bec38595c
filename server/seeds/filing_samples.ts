// The newest ads of the first neighbourhood: one for each state that a card or the detail page can show.
import { picturePath, type Scene } from '../pictures/picture'
import { MINUTE_MS, repeatableChance } from '../store'
import { type Ad, type AdDetails, makeAd, type Neighborhood, photoLink } from './filing_ads'

type Sample = Partial<Omit<Ad, 'details'>> & { id: string; title: string; details?: Partial<AdDetails> | null }

const photo = (n: number, scene?: Scene) => photoLink('divar', picturePath(n, scene))
const NO_PRICES = { totalPrice: null, pricePerMeter: null, deposit: null, monthlyRent: null }

/** What a sample is unless it says otherwise: a private sale with a phone. */
const PLAIN_DETAILS = {
  ...NO_PRICES,
  phone: '09120001234',
  contactStatus: 'available',
  totalPrice: 12_350_000_000,
  pricePerMeter: 130_000_000,
  areaM2: 95,
  bedrooms: 2,
  constructionYear: '۱۳۹۸',
  amenities: ['پارکینگ', 'آسانسور', 'انباری'],
}

const SAMPLES: Sample[] = [
  {
    id: 'guaranteed',
    title: 'آپارتمان ۹۵ متری دو خوابه، رو به پارک',
    personalGuarantee: true,
    details: {
      description:
        'واحد جنوبی در طبقهٔ چهارم یک ساختمان پنج‌طبقه، با دید باز به پارک.\nسالن مستطیل و بدون ستون است.\nهر دو اتاق کمد دیواری و پنجره دارند.\nآشپزخانه سال گذشته بازسازی شده است.\nپارکینگ سندی و بدون مزاحم است.\nسند تک‌برگ و آمادهٔ انتقال است.\nمالک هستم؛ بازدید عصرها با هماهنگی قبلی.\nامکان معاوضه با واحد کوچک‌تر در همین محله وجود دارد.',
      extraInfo: 'شارژ ماهانه ۹۰۰ هزار تومان است.',
    },
  },
  {
    id: 'rent',
    title: 'اجارهٔ آپارتمان ۷۸ متری نورگیر',
    transactionType: 'rent',
    details: { ...NO_PRICES, deposit: 600_000_000, monthlyRent: 22_000_000, areaM2: 78, images: [photo(7)] },
  },
  {
    id: 'masked',
    title: 'آپارتمان نوساز با پارکینگ و انباری',
    personalConfidence: 'medium',
    details: { phone: '0912***4567', contactStatus: 'masked', constructionYear: '', buildingAge: '۲ سال' },
  },
  {
    id: 'rial',
    title: 'سوئیت ۲۵ متری مناسب سرمایه‌گذاری',
    details: { currency: 'rial', totalPrice: 25_000_000_000, pricePerMeter: 1_000_000_000, areaM2: 25, bedrooms: 0 },
  },
  {
    id: 'mortgage',
    title: 'رهن کامل ۱۱۰ متر، تخلیه',
    transactionType: 'mortgage',
    details: {
      ...NO_PRICES,
      deposit: 2_100_000_000,
      monthlyRent: 0,
      areaM2: 110,
      amenities: ['پارکینگ: دارد', 'بالکن: ندارد'],
    },
  },
  {
    id: 'pending',
    title: 'آپارتمان ۸۲ متری، فروش فوری',
    detailStatus: 'pending',
    priceText: '۱۰ میلیارد تومان',
    description: 'به دلیل مهاجرت، زیر قیمت منطقه واگذار می‌شود.',
    details: null,
  },
  {
    id: 'landline',
    title: 'مغازهٔ ۳۲ متری بر اصلی',
    transactionType: 'rent',
    details: {
      ...NO_PRICES,
      propertyType: 'commercial',
      phone: '02100001234',
      deposit: 0,
      monthlyRent: 65_000_000,
      areaM2: 32.5,
      images: [photo(1, 'shop')],
      bedrooms: null,
    },
  },
  {
    id: 'foreign-photos',
    title: 'زمین ۲۵۰ متری با جواز ساخت',
    sourceUrl: 'https://elsewhere.example/v/foreign-photos',
    details: {
      propertyType: 'land',
      contactStatus: 'masked',
      totalPrice: 55_000_000_000,
      pricePerMeter: 220_000_000,
      areaM2: 250,
      bedrooms: null,
      constructionYear: '',
      amenities: [],
      images: ['https://elsewhere.example/1.jpg', photo(1).replace('https', 'http')],
    },
  },
  {
    id: 'broken-photo',
    title: 'واحد بازسازی‌شده در کوچهٔ بن‌بست',
    details: { images: [photoLink('divar', '/removed.jpg'), photo(21), photo(22)] },
  },
  { id: 'failed', title: 'آپارتمان سه خوابه در برج', detailStatus: 'failed', priceText: '', details: null },
  {
    id: 'gone',
    title: 'خانهٔ ویلایی دوطبقه با حیاط',
    detailStatus: 'unavailable',
    details: { propertyType: 'villa', images: [photo(1, 'villa'), photo(5)] },
  },
  { id: 'medium', title: 'آپارتمان ۹۵ متری با وام', precisionTier: 'medium', personalConfidence: 'medium' },
  { id: 'low', title: 'فروش ویژهٔ واحدهای نوساز', precisionTier: 'low', personalConfidence: null, sellerType: 'agency' },
]

export function seedSamples(neighborhood: Neighborhood, nowMs: number): Ad[] {
  const chance = repeatableChance(1)
  return SAMPLES.map(({ details, transactionType = 'sale', ...own }, index) => {
    const ad = makeAd(own.id, neighborhood, chance, nowMs - (index + 1) * 8 * MINUTE_MS)
    const images = [0, 1, 2].map(n => photo(index * 3 + n))
    return {
      ...ad,
      source: 'divar',
      sourceUrl: `https://divar.example/v/${own.id}`,
      transactionType,
      sellerType: 'personal',
      precisionTier: 'high',
      personalConfidence: 'high',
      personalGuarantee: false,
      details:
        details === null
          ? null
          : ad.details && { ...ad.details, ...PLAIN_DETAILS, transactionType, images, ...details },
      ...own,
    }
  })
}
