import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { Virtualizer } from 'virtua'
import { zEntrance } from '~/design_system/motion/z_entrance'
import { ZPullToRefresh } from '~/design_system/page/z_pull_to_refresh'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { RetryNotice } from './leads_ui'

const ENTERING_CARDS = 8
/** Until the last of them is in its place. */
const ENTRANCE_MS = 800

interface CardListProps<T> {
  /** Null until they have come. */
  items: readonly T[] | null
  /** A failure without cards has the `title`; one above the cards that stay begins with `lead`. */
  load: { title: string; lead: string; error: unknown; retry: () => void }
  onRefresh: () => Promise<unknown>
  /** Filters, counts and buttons, which scroll with the cards. */
  head: ReactNode
  /** The cards under the skeleton. */
  samples: readonly T[]
  empty: ReactNode
  footer?: ReactNode
  children: (item: T) => ReactNode
}

/** The body of a tab: its head, and under it the skeleton, the failure, the empty state or the cards. */
export function CardList<T extends { id: string }>(props: CardListProps<T>) {
  const { items, load, onRefresh, head, samples, empty, footer, children: cardOf } = props
  const scrollRef = useRef<HTMLDivElement>(null)
  const [headHeight, measureHead] = useHeight()
  const isEntering = useEntrance(items !== null)

  function content() {
    if (items?.length === 0) return empty
    if (items) {
      return (
        <>
          <Virtualizer data={items} scrollRef={scrollRef} startMargin={headHeight} as="ul" item="li">
            {(item, index) => (
              // With its place, for pages that shift may bring one id twice.
              <div
                key={`${index}:${item.id}`}
                {...(isEntering && index < ENTERING_CARDS ? zEntrance(index, 'pb-2') : { className: 'pb-2' })}
              >
                {cardOf(item)}
              </div>
            )}
          </Virtualizer>
          {footer}
        </>
      )
    }
    if (load.error !== undefined) {
      return <ZErrorState title={load.title} error={load.error} onRetry={load.retry} />
    }
    return (
      <ZSkeleton className="flex flex-col gap-2">
        {samples.map((sample, index) => (
          <div key={index}>{cardOf(sample)}</div>
        ))}
      </ZSkeleton>
    )
  }

  return (
    <ZPullToRefresh onRefresh={onRefresh} scrollRef={scrollRef} className="px-4 pb-5">
      <div ref={measureHead} className="flex flex-col gap-2 pt-3 pb-2">
        {head}
        {items && <RetryNotice lead={load.lead} error={load.error} onRetry={load.retry} />}
      </div>
      {content()}
    </ZPullToRefresh>
  )
}

/** True until the tab's first list has come in. Cards that are built later, by a reload or by scrolling, stand still. */
function useEntrance(isLoaded: boolean): boolean {
  const [hasPlayed, setPlayed] = useState(false)
  useEffect(() => {
    if (!isLoaded) return
    const timer = setTimeout(() => setPlayed(true), ENTRANCE_MS)
    return () => clearTimeout(timer)
  }, [isLoaded])
  return !hasPlayed
}

function useHeight() {
  const [height, setHeight] = useState(0)
  const measure = useCallback((element: HTMLDivElement) => {
    const observer = new ResizeObserver(() => setHeight(element.offsetHeight))
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [height, measure] as const
}
