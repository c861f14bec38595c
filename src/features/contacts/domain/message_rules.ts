import { toPersianDigits } from '~/core/utils/number'
import type { ContactFilter } from './contact_filter'

export const MAX_MESSAGE_LENGTH = 1000
const MAX_RECIPIENTS = 100

/** Contacts picked one by one, or all that match a filter, loaded or not. */
export interface Recipients {
  readonly count: number
  readonly all: boolean
  /** Empty with `all`. */
  readonly contactIds: readonly string[]
  readonly filter: ContactFilter
}

export function recipientsLabel({ all, count }: Recipients): string {
  return all ? `همهٔ ${toPersianDigits(count)} مخاطب فیلترشده` : `${toPersianDigits(count)} مخاطب`
}

/** The first reason why a request cannot be filed. `smsLeft` is null until the quota has loaded. */
export function contactMessageBlocker(
  { all, count }: Pick<Recipients, 'all' | 'count'>,
  smsLeft: number | null,
  units: number,
): string | null {
  if (count === 0) return 'هیچ مخاطبی انتخاب نشده است.'
  if (smsLeft === null || all) return null
  if (count > MAX_RECIPIENTS) return `در هر درخواست حداکثر ۱۰۰ مخاطب؛ ${toPersianDigits(count)} مخاطب انتخاب کرده‌اید.`
  if (smsLeft >= count * units) return null
  return toPersianDigits(
    `سهمیهٔ پیامک کافی نیست: این ارسال ${count * units} پیامک لازم دارد و ${smsLeft} پیامک مانده است.`,
  )
}
