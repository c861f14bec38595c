import { DAY_MS } from '~/core/utils/durations'
import { tryParseIsoDate } from '~/core/utils/iso_date'
import { faNumber, formatToman } from '~/core/utils/number'
import { detailsOf, type FilingAd, type FilingDetails } from './filing_models'

export type LabelledLine = readonly [label: string, value: string]

/** Leaves out the lines that have no value. */
export function presentLines(lines: readonly (readonly [label: string, value: string | null])[]): LabelledLine[] {
  return lines.filter((line): line is LabelledLine => Boolean(line[1]))
}

export function daysAgoLabel(time: string): string {
  const date = tryParseIsoDate(time)
  if (!date) return ''
  const days = Math.floor((Date.now() - date.getTime()) / DAY_MS)
  if (days < 1) return 'امروز'
  return days === 1 ? 'دیروز' : `${faNumber(days)} روز پیش`
}

export function transactionLabel(transactionType: string): string {
  if (transactionType === 'sale') return 'فروش'
  return transactionType === 'rent' || transactionType === 'mortgage' ? 'رهن و اجاره' : 'نامشخص'
}

/** Returns the lines of an ad's price, at least one. Amounts are converted to toman. */
export function priceLines(ad: FilingAd): LabelledLine[] {
  const { currency, totalPrice, pricePerMeter, deposit, monthlyRent } = detailsOf(ad)
  /** Returns the text of an amount, or null if the amount is unknown or below `least`. */
  const toman = (amount: number | null, least: number) => {
    if (amount === null) return null
    const priceToman = currency === 'rial' ? amount / 10 : amount
    return priceToman >= least ? formatToman(priceToman) : null
  }
  const lines = presentLines(
    ad.transactionType === 'sale'
      ? [
          ['قیمت کل', toman(totalPrice, 1)],
          ['قیمت هر متر', toman(pricePerMeter, 1)],
        ]
      : [
          // A deposit is shown even if it is 0.
          ['ودیعه', toman(deposit, -Infinity)],
          ['اجارهٔ ماهانه', toman(monthlyRent, 1)],
        ],
  )
  return lines.length > 0 ? lines : [['قیمت', ad.priceText || 'ثبت نشده']]
}

export interface Fact {
  readonly kind: 'area' | 'bedrooms' | 'year' | 'age'
  readonly text: string
}

/** Returns what an ad's card says about the property, besides its price and place. */
export function advisorFacts({ areaM2, bedrooms, constructionYear, buildingAge }: FilingDetails): Fact[] {
  const facts: Fact[] = []
  if (areaM2 !== null) facts.push({ kind: 'area', text: `${faNumber(areaM2, 1)} متر` })
  if (bedrooms !== null) facts.push({ kind: 'bedrooms', text: `${faNumber(bedrooms)} خواب` })
  if (constructionYear) facts.push({ kind: 'year', text: `ساخت ${constructionYear}` })
  if (buildingAge) facts.push({ kind: 'age', text: `سن بنا ${buildingAge}` })
  return facts
}
