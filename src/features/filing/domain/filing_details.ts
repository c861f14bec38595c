import { faNumber } from '~/core/utils/number'
import { type LabelledLine, presentLines } from './filing_card'
import type { FilingDetails } from './filing_models'

const TRANSACTIONS = new Map([
  ['sale', 'فروش'],
  ['rent', 'رهن و اجاره'],
  ['mortgage', 'رهن'],
])

const PROPERTIES = new Map([
  ['apartment', 'آپارتمان'],
  ['villa', 'ویلایی'],
  ['house', 'خانه'],
  ['land', 'زمین'],
  ['commercial', 'تجاری'],
  ['industrial', 'صنعتی'],
])

/** Returns the table of the detail page, with exact amounts in the ad's own currency. */
export function detailRows(details: FilingDetails): LabelledLine[] {
  const money = details.currency === 'rial' ? 'ریال' : 'تومان'
  const amount = (value: number | null, unit = '') => (value === null ? null : `${faNumber(value, 3)} ${unit}`.trim())
  return presentLines([
    ['نوع معامله', TRANSACTIONS.get(details.transactionType) ?? details.transactionType],
    ['نوع ملک', PROPERTIES.get(details.propertyType) ?? details.propertyType],
    ['قیمت کل', amount(details.totalPrice, money)],
    ['ودیعه', amount(details.deposit, money)],
    ['اجارهٔ ماهانه', amount(details.monthlyRent, money)],
    ['قیمت متری', amount(details.pricePerMeter, money)],
    ['متراژ', amount(details.areaM2, 'متر مربع')],
    ['تعداد خواب', amount(details.bedrooms)],
    ['سال ساخت', details.constructionYear],
    ['سن بنا', details.buildingAge],
    ['نام مالک', details.ownerName],
    ['آدرس', details.address],
  ])
}

/** Why the details are missing; null when nothing is wrong with them. */
export function detailStatusText(detailStatus: string): string | null {
  if (detailStatus === '' || detailStatus === 'ready') return null
  if (detailStatus === 'pending') return 'جزئیات در صف دریافت است.'
  if (detailStatus === 'failed') return 'دریافت جزئیات ناموفق بود؛ تلاش مجدد زمان‌بندی شده است.'
  return 'جزئیات این آگهی دیگر در دسترس نیست.'
}
