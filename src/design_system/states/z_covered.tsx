import type { ReactNode } from 'react'
import { cx } from '../cx'

interface ZCoveredProps {
  cover: ReactNode
  className?: string
  children: ReactNode
}

/** While there is a `cover`, it stands in the place of `children`. They keep their room, so that nothing below moves. */
export function ZCovered({ cover, className, children }: ZCoveredProps) {
  return (
    <div className={cx('grid grid-cols-1 *:col-start-1 *:row-start-1', className)}>
      <div className={cx(Boolean(cover) && 'invisible')}>{children}</div>
      {cover}
    </div>
  )
}
