import { expect, onTestFinished, test, vi } from 'vitest'
import { pickNext } from '~/testing/pick_file'
import { returnToApp } from '~/testing/return_to_app'
import { picker } from './picker'

test('gives every picked file, and ends its wait when the camera is cancelled', async () => {
  const chooser = pickNext([new File(['a'], 'a.csv'), new File(['b'], 'b.csv')])
  const picked = await picker.pickFiles({ accept: ['.csv', 'text/csv'], multiple: true })
  expect(picked.map(({ name }) => name)).toEqual(['a.csv', 'b.csv'])
  expect(await chooser).toMatchObject({ accept: '.csv,text/csv', multiple: true, isConnected: false })

  const camera = pickNext(null)
  expect(await picker.pickFiles({ accept: 'image/*', camera: 'front' })).toEqual([])
  expect((await camera).getAttribute('capture')).toBe('user')
})

test.each([
  ['the return to the page', returnToApp],
  ['a press that waits for the file', picker.endSoon],
])('a pick that was cancelled without an event ends 5 s after %s', async (_, comeBack) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(HTMLInputElement.prototype, 'click').mockReturnValueOnce()
  vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  const picked = picker.pickFiles({ accept: 'image/*' })
  vi.advanceTimersByTime(60_000)
  expect(document.querySelector('input[type=file]')).not.toBeNull()
  comeBack()
  vi.advanceTimersByTime(5000)
  expect(await picked).toEqual([])
})
