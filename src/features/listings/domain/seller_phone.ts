import { toIranMobile } from '~/core/utils/mobile'
import { toPersianDigits } from '~/core/utils/number'

const SHOWN_AT_EACH_END = 4

export function formatSellerPhone(phone: string, revealed: boolean): string {
  const typed = phone.trim()
  if (typed === '') return '—'
  const number = toIranMobile(typed) ?? typed
  return toPersianDigits(revealed ? number : masked(number))
}

function masked(number: string): string {
  if (number.length <= 2 * SHOWN_AT_EACH_END) return '•'.repeat(number.length)
  return `${number.slice(0, SHOWN_AT_EACH_END)}•••${number.slice(-SHOWN_AT_EACH_END)}`
}
