import { type ReactNode, useRef } from 'react'
import IconChevron from '~icons/ic/round-chevron-right'
import { cx } from '../cx'
import { useHiddenEnds } from './sideways_scroll'

interface ZSidewaysRowProps {
  className?: string | undefined
  /** In place of the arrow's vertical centring. */
  arrowClassName?: string | undefined
  children: ReactNode
}

/** A row on a card that scrolls sideways. An arrow tells of further items: on many phones a whole number fills it. */
export function ZSidewaysRow({ className, arrowClassName = 'items-center', children }: ZSidewaysRowProps) {
  const scroller = useRef<HTMLDivElement>(null)
  const hidden = useHiddenEnds(scroller)
  return (
    <div className={cx('relative', className)}>
      <div ref={scroller} className="sideways h-full">
        <div className="flex h-full w-max">{children}</div>
      </div>
      {/* Mounted once measured: else it would fade in at each opening. */}
      {(hidden.start || hidden.end) && (
        <span
          className={cx(
            'pointer-events-none absolute inset-y-0 end-0 flex w-7 justify-end transition-opacity duration-fade',
            'bg-linear-to-l from-55% from-card to-transparent rtl:bg-linear-to-r',
            !hidden.end && 'opacity-0',
            arrowClassName,
          )}
        >
          <IconChevron className="size-5 text-muted-foreground" />
        </span>
      )}
    </div>
  )
}
