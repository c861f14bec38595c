import type { ReactNode } from 'react'
import { cx } from '~/design_system/cx'

/** Chips in one line that scrolls sideways. */
export function ChipRow({ className, children }: { className: string; children: ReactNode }) {
  return (
    <div
      className={cx(
        'flex shrink-0 items-center gap-2 overflow-x-auto overscroll-x-contain [scrollbar-width:none]',
        className,
      )}
    >
      {children}
    </div>
  )
}
