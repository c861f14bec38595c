import { onTestFinished, vi } from 'vitest'
import { lifecycle } from '~/platform/device/lifecycle'

/**
 * Acts as if the agent turned to another app and came back after `awayMs`. The clock then shows the later time, but the
 * page's timers have stood still.
 */
export function returnToApp(awayMs = 0): void {
  lifecycle.report('hidden')
  if (awayMs > 0) {
    vi.setSystemTime(Date.now() + awayMs)
    onTestFinished(() => void vi.useRealTimers())
  }
  lifecycle.report('resumed')
}
