import { expect, test } from 'vitest'
import { validateCode, validateIdentifier, validateNewPassword } from './login_validators'

test.each([
  ['', 'شماره موبایل را وارد کنید'],
  ['  ', 'شماره موبایل معتبر وارد کنید (۰۹xxxxxxxxx)'],
  ['02188776655', 'شماره موبایل معتبر وارد کنید (۰۹xxxxxxxxx)'],
  [' +98 912 123 4567 ', null],
])('the message for the number "%s": %s', (text, message) => {
  expect(validateIdentifier(text)).toBe(message)
})

test.each([
  ['', 'کد ارسال‌شده را وارد کنید'],
  ['12345', 'کد باید شش رقم باشد'],
  [' ۱۲۳۴۵۶ ', null],
])('the message for the code "%s": %s', (text, message) => {
  expect(validateCode(text)).toBe(message)
})

test.each([
  ['a b', 'other', 'رمز عبور فقط می‌تواند شامل حروف و ارقام انگلیسی و نمادهایی مثل @ و # باشد'],
  ['رمزعبورمن۱۲', 'رمزعبورمن۱۲', 'رمز عبور فقط می‌تواند شامل حروف و ارقام انگلیسی و نمادهایی مثل @ و # باشد'],
  ['1234567', 'other', 'رمز عبور باید حداقل ۸ نویسه باشد'],
  ['a'.repeat(73), 'other', 'رمز عبور نباید بیشتر از ۷۲ نویسه باشد'],
  ['!1234@~8', '', 'تکرار رمز عبور یکسان نیست'],
  ['a'.repeat(72), 'a'.repeat(72), null],
])('the message for the new password "%s", repeated as "%s": %s', (password, repetition, message) => {
  expect(validateNewPassword(password, repetition)).toBe(message)
})
