import { vi } from 'vitest'
import { swipe } from './device'

/** Pulls the list of the page in front down with a real finger, as soon as it can be pulled. */
export async function pullToRefresh(): Promise<void> {
  const area = await vi.waitUntil(
    () => [...document.querySelectorAll('[data-pulls="true"]')].findLast(one => !one.closest('[inert]')),
    { timeout: 5000 },
  )
  area.firstElementChild?.scrollTo({ top: 0 })
  await swipe(area, 0, 200)
}
