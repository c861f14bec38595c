import { cx } from '../cx'

const STEP_MS = 40

/** Props that let a block fade and rise into place, a list's items one after another: `<li {...zEntrance(index, 'p-4')}>`. */
export function zEntrance(index = 0, className?: string) {
  return { className: cx('z-entrance', className), style: { animationDelay: `${index * STEP_MS}ms` } }
}
