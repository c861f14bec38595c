import { afterEach, expect, test, vi } from 'vitest'
import { Debouncer } from './debouncer'
import { Latest } from './latest'

afterEach(() => vi.useRealTimers())

test('only the newest signal lives, and none outlives its owner, which may be held again', () => {
  const owner = new Latest()
  const release = owner.hold()
  const loads = new Latest(owner)
  const [first, second] = [loads.next(), loads.next()]
  expect([first.aborted, second.aborted]).toEqual([true, false])
  release()
  expect([second.aborted, loads.next().aborted]).toEqual([true, true])
  owner.hold()
  expect([second.aborted, loads.next().aborted]).toEqual([true, false])
})

test('a debouncer runs the last action of a burst, aborts its signal at the next one, and ends with its owner', () => {
  vi.useFakeTimers()
  const owner = new Latest()
  const debouncer = new Debouncer(400, owner)
  const runs: [string, AbortSignal][] = []
  const type = (text: string, pauseMs: number) => {
    debouncer.schedule(signal => runs.push([text, signal]))
    vi.advanceTimersByTime(pauseMs)
  }
  type('a', 399)
  type('ab', 400)
  expect(runs).toMatchObject([['ab', { aborted: false }]])
  type('abc', 399)
  expect(runs).toMatchObject([['ab', { aborted: true }]])
  owner.cancel()
  type('abcd', 400)
  expect(runs).toHaveLength(1)
})
