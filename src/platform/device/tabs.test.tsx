import { expect, test } from 'vitest'
import { hasEnded, joinTabs, thisTab } from './tabs'

test('only an earlier tab that is no more has ended', async () => {
  void navigator.locks.request('tab 1', () => new Promise(() => {}))
  await joinTabs()
  expect([1, 2, thisTab, thisTab + 1].map(hasEnded)).toEqual([false, true, false, false])
})
