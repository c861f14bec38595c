import { validateNewPassword } from '~/features/auth/exports'

export interface PasswordTexts {
  current: string
  password: string
  repetition: string
}

/** `hasPassword` is null while it is unknown. */
export function passwordSubmitDisabled(hasPassword: boolean | null, texts: PasswordTexts): boolean {
  return disabledReason(hasPassword, texts, false) !== null
}

/** Why the password can't be saved yet, or null when it can. */
export function disabledReason(
  hasPassword: boolean | null,
  { current, password, repetition }: PasswordTexts,
  hasStatusFailed: boolean,
): string | null {
  if (hasPassword === null)
    return hasStatusFailed ? 'ابتدا وضعیت رمز عبور را دریافت کنید' : 'تا دریافت وضعیت رمز عبور صبر کنید'
  if (hasPassword && current === '') return 'رمز عبور فعلی را وارد کنید'
  if (password === '') return 'رمز عبور جدید را وارد کنید'
  if (repetition === '') return validateNewPassword(password, password) ?? 'رمز عبور را تکرار کنید'
  return validateNewPassword(password, repetition)
}
