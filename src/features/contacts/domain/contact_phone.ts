import { isolateLtr } from '~/core/utils/bidi'
import { toIranMobile } from '~/core/utils/mobile'
import { normalizeDigits, toPersianDigits } from '~/core/utils/number'

/** An Iranian mobile number in groups of 4, 3 and 4; any other text as it is. Both in Persian digits. */
export function formatContactPhone(phone: string): string {
  return toPersianDigits(toIranMobile(phone)?.replace(/^(\d{4})(\d{3})/, '$1 $2 ') ?? normalizeDigits(phone))
}

/** Inside right-to-left text the groups would else stand in reverse order. */
export function isolatedContactPhone(phone: string): string {
  return isolateLtr(formatContactPhone(phone))
}
