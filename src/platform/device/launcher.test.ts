import { expect, test, vi } from 'vitest'
import { launcher } from './launcher'

test('a stored phone can neither cut its link nor write a message', () => {
  const open = vi.spyOn(launcher, 'open').mockReturnValue(true)
  launcher.call('+989121112233')
  launcher.call('*#06#')
  launcher.sms('0912?body=x')
  expect(open.mock.calls.flat()).toEqual(['tel:+989121112233', 'tel:*%2306%23', 'sms:0912%3Fbody%3Dx'])
})
