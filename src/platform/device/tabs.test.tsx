import { expect, test } from 'vitest'
import { hasEnded, joinTabs, thisTab } from './tabs'

test('`hasEnded` is true only for an earlier tab that was closed', async () => {
  void navigator.locks.request('tab 1', () => new Promise(() => {}))
  await joinTabs()
  expect([1, 2, thisTab, thisTab + 1].map(hasEnded)).toEqual([false, true, false, false])
})
