import { expect, test } from 'vitest'
import { disabledReason } from './security_validation'

test.each([
  [null, '', 'my-own-key', 'my-own-key', 'تا دریافت وضعیت رمز عبور صبر کنید'],
  [true, '', '', '', 'رمز عبور فعلی را وارد کنید'],
  [false, '', '', 'x', 'رمز عبور جدید را وارد کنید'],
  [true, 'x', 'my-own-key', '', 'رمز عبور را تکرار کنید'],
  [true, 'x', 'short', '', 'رمز عبور باید حداقل ۸ نویسه باشد'],
  [true, 'x', 'my-own-key', 'my', 'تکرار رمز عبور یکسان نیست'],
  [false, '', 'my-own-key', 'my-own-key', null],
])('has a password: %s; old "%s", new "%s" and "%s": %s', (hasPassword, current, password, repetition, reason) => {
  expect(disabledReason(hasPassword, { current, password, repetition }, false)).toBe(reason)
})
