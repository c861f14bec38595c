import type { ReactNode } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { cx } from '../cx'

const SIZES = {
  md: { row: 'gap-2', number: 'min-h-6 min-w-6 text-label-medium', title: 'text-title-small' },
  lg: { row: 'gap-2.5', number: 'min-h-7 min-w-7 text-label-large', title: 'text-title-medium' },
}

export interface ZStepHeaderProps {
  step: number
  title: string
  subtitle?: string | null | undefined
  /** At the end of the row: a badge. */
  trailing?: ReactNode
  size?: keyof typeof SIZES | undefined
  className?: string | undefined
}

/** The numbered heading of one step of a page. */
export function ZStepHeader({ step, title, subtitle, trailing, size = 'md', className }: ZStepHeaderProps) {
  const look = SIZES[size]
  return (
    <div className={cx('flex', subtitle ? 'items-start' : 'items-center', look.row, className)}>
      <span
        className={cx(
          'grid shrink-0 place-items-center rounded-full bg-accent px-1.5 text-accent-foreground',
          look.number,
        )}
      >
        {toPersianDigits(step)}
      </span>
      <div className="min-w-0 flex-1">
        <h2 className={look.title}>{title}</h2>
        {subtitle && <p className="mt-0.5 text-body-small">{subtitle}</p>}
      </div>
      {trailing}
    </div>
  )
}
