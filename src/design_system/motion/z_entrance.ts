import { cx } from '../cx'

const STEP_MS = 40
const LAST_STEP = 8
const RISE_MS = 400
/** How far the curve `--ease-decelerate` has come, in parts of its way by parts of its time. */
const RISE = [
  [0, 0],
  [0.02, 0.24],
  [0.05, 0.45],
  [0.1, 0.62],
  [0.2, 0.78],
  [0.4, 0.92],
  [0.6, 0.97],
  [1, 1],
] as const

/** Until the last of the entering items has arrived. */
export const ENTRANCE_MS = LAST_STEP * STEP_MS + RISE_MS

/** Props that let a block fade and rise into place, a list's items one after another: `<li {...zEntrance(index, 'p-4')}>`. */
export function zEntrance(index = 0, className?: string) {
  const style = { animationDuration: `${ENTRANCE_MS}ms`, animationTimingFunction: waitThenRise(index) }
  return { className: cx('z-entrance', className), style }
}

/** The wait is part of the curve. As a delay, each item's start and end would cost the main thread a few frames. */
function waitThenRise(index: number): string {
  const start = Math.min(index, LAST_STEP) * STEP_MS
  const stops = RISE.map(([time, way]) => `${way} ${Math.round((100 * (start + time * RISE_MS)) / ENTRANCE_MS)}%`)
  return `linear(0, ${stops.join(', ')}, 1)`
}
