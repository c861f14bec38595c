import { expect, test, vi } from 'vitest'
import { ZToast } from '~/design_system/overlays/z_toast'
import { launcher } from '~/platform/device/launcher'
import { BLANK_CONTACT } from '../domain/contact_models'
import { PendingCall } from './dialling'

const first = { ...BLANK_CONTACT, phone: '09120000001' }
const second = { ...BLANK_CONTACT, phone: '09120000002' }

test.each([
  [4000, first],
  [6000, second],
])('if no dialler opens, a second call replaces the first one only after 5 s (here: %i ms)', (elapsedMs, asked) => {
  vi.spyOn(launcher, 'open').mockReturnValue(true)
  const now = vi.spyOn(Date, 'now').mockReturnValue(0)
  const call = new PendingCall()
  call.place(first)
  now.mockReturnValue(elapsedMs)
  call.place(second)
  const states = ['resumed', 'hidden', 'resumed', 'hidden', 'resumed'] as const
  expect(states.map(state => call.follow(state))).toEqual([null, null, asked, null, null])
})

test('without a dialler no call is pending', () => {
  vi.spyOn(launcher, 'open').mockReturnValue(false)
  const toast = vi.spyOn(ZToast, 'error').mockReturnValue()
  const call = new PendingCall()
  call.place(first)
  call.follow('hidden')
  expect([call.follow('resumed'), toast.mock.calls]).toEqual([null, [['برنامهٔ تماس در دسترس نیست']]])
})
