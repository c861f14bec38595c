import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { timeKey, timePickHistoryProvider } from './time_pick_history'

const KEY = 'zolevane.time_picks.post-publish'
const DEFAULTS = [9, 18, 21].map(hour => ({ hour, minute: 0 }))

function open(stored: string) {
  const { container, preferences } = demoContainer({ preferences: { [KEY]: stored } })
  return { container, preferences, history: container.read(timePickHistoryProvider('post-publish')) }
}

test.each([
  ['{"18:30":1}', '18:30 09:00 18:00'],
  ['{"21:00":2,"09:00":2,"12:15":5,"07:00":1}', '12:15 09:00 21:00'],
  ['{"18:00":1,"9:0":1}', '18:00 09:00 21:00'],
  ['{"24:00":9,"soon":9,"06:00":"many","07:00":1}', '07:00 06:00 09:00'],
  ['[1]', '09:00 18:00 21:00'],
  ['{', '09:00 18:00 21:00'],
])('the stored picks %s suggest %s', (stored, times) => {
  expect(open(stored).history.suggestions(DEFAULTS).map(timeKey).join(' ')).toBe(times)
})

test('counts picks in its own scope, and keeps entries that it cannot read', async () => {
  const { container, history, preferences } = open('{"soon":1.5}')
  await history.record({ hour: 7, minute: 5 })
  await history.record({ hour: 7, minute: 5 })
  expect(preferences.get(KEY)).toBe('{"soon":0,"07:05":2}')
  expect(container.read(timePickHistoryProvider('follow-up')).counts.size).toBe(0)
})
