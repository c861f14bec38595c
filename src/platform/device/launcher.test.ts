import { expect, test, vi } from 'vitest'
import { launcher } from './launcher'

test('a stored phone can neither write a message nor change how the phone works', () => {
  const open = vi.spyOn(launcher, 'open').mockReturnValue(true)
  launcher.call('+989121112233')
  expect(launcher.call('*21*09120000000#')).toBe(false)
  launcher.sms('0912?body=x')
  expect(open.mock.calls.flat()).toEqual(['tel:+989121112233', 'sms:0912%3Fbody%3Dx'])
})
