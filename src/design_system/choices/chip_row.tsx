import type { ComponentProps } from 'react'
import { cx } from '../cx'

const ROW = 'flex shrink-0 items-center gap-2 sideways'

/** Chips in one line that scrolls sideways. */
export function ChipRow({ className, ...row }: ComponentProps<'div'>) {
  return <div className={cx(ROW, className)} {...row} />
}
