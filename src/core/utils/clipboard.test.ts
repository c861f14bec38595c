import { expect, test, vi } from 'vitest'
import { clipboard } from '~/platform/device/clipboard'
import { copyText } from './clipboard'

test('copying returns false only if the device refuses; another failure is passed on', async () => {
  expect(await copyText('no clipboard in Node')).toBe(false)
  vi.spyOn(clipboard, 'writeText').mockResolvedValueOnce().mockRejectedValueOnce(new RangeError())
  expect(await copyText('a')).toBe(true)
  await expect(copyText('b')).rejects.toThrow(RangeError)
})
