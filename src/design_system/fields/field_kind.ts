import type { InputHTMLAttributes } from 'react'
import { normalizeDigits } from '~/core/utils/number'
import { keepDigits } from './use_clean_input'

export type ZFieldKind = 'text' | 'phone' | 'numeric' | 'number' | 'password' | 'email' | 'multiline'

interface KindRules {
  inputMode: InputHTMLAttributes<HTMLInputElement>['inputMode']
  /** Written left to right, and without the keyboard's suggestions. */
  isLatin: boolean
  format?: (text: string) => string
}

// `type="number"` refuses Persian digits and `type="email"` has no cursor to keep: only the keyboard is chosen.
export const FIELD_KINDS: Record<ZFieldKind, KindRules> = {
  text: { inputMode: 'text', isLatin: false },
  phone: { inputMode: 'tel', isLatin: true, format: normalizeDigits },
  numeric: { inputMode: 'numeric', isLatin: true, format: keepDigits },
  // Keeps a sign or a fraction, so that the form can name the fault: "numeric" would make 905 of 90.5.
  number: { inputMode: 'numeric', isLatin: true, format: normalizeDigits },
  password: { inputMode: undefined, isLatin: true },
  email: { inputMode: 'email', isLatin: true },
  multiline: { inputMode: 'text', isLatin: false },
}
