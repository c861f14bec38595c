import { expect, onTestFinished, test, vi } from 'vitest'
import { HOUR_MS, MINUTE_MS } from '../utils/durations'
import { readServerClock, serverNow } from './server_clock'

test('a phone that is an hour slow learns the server time, and a reply that takes a minute does not blur it', () => {
  const now = Date.parse('2026-08-14T08:00:00Z')
  vi.useFakeTimers({ toFake: ['Date'], now })
  onTestFinished(() => void vi.useRealTimers())
  const replyOf = (atMs: number) => new Response(null, { headers: { Date: new Date(atMs).toUTCString() } })
  readServerClock(replyOf(now + HOUR_MS), now)
  expect(serverNow()).toBe(now + HOUR_MS)
  vi.setSystemTime(now + MINUTE_MS)
  readServerClock(replyOf(now + HOUR_MS), now)
  expect(serverNow()).toBe(now + HOUR_MS + MINUTE_MS)
  readServerClock(replyOf(now + MINUTE_MS), now + MINUTE_MS)
  expect(Math.abs(serverNow() - Date.now())).toBeLessThanOrEqual(1000)
})
