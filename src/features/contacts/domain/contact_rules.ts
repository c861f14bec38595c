import { normalizeDigits } from '~/core/utils/number'

const MAX_NAME_LENGTH = 100
const MAX_PREVIEW_CODE_POINTS = 150

export function validateContactName(name: string): string | null {
  return name.length > MAX_NAME_LENGTH ? 'حداکثر ۱۰۰ نویسه وارد کنید' : null
}

/** Returns why a number is refused, or null. "+98", blanks and hyphens are refused too, not cleaned up. */
export function validateContactPhone(phone: string): string | null {
  const digits = normalizeDigits(phone)
  if (digits === '') return 'شماره همراه را وارد کنید'
  if (/\D/.test(digits)) return 'شماره همراه فقط باید شامل عدد باشد'
  if (digits.length !== 11) return 'شماره همراه باید ۱۱ رقم باشد'
  return digits.startsWith('09') ? null : 'شماره همراه باید با ۰۹ شروع شود'
}

export const hasNotes = (text: string): boolean => text.trim() !== ''

export function notesPreview(notes: string): string {
  const points = [...notes.trim()]
  if (points.length > MAX_PREVIEW_CODE_POINTS) return `${points.slice(0, MAX_PREVIEW_CODE_POINTS).join('')}…`
  return points.join('') || '—'
}
