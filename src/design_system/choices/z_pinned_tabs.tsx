import { useEffect, useRef } from 'react'
import { scrollIntoSight } from '../page/scroll_into_sight'
import { ZTabStrip, type ZTabStripProps } from './z_tab_strip'

interface ZPinnedTabsProps<Id extends string> extends Omit<ZTabStripProps<Id>, 'className'> {
  /** For a page that opens with something more urgent above the strip: it scrolls only when another tab is selected. */
  shouldOpenAtTop?: boolean | undefined
  /** The page's address, where it names the tab: a link to the selected one then scrolls too. */
  url?: string
}

/**
 * A tab strip that stays at the top while its page scrolls past it; put it directly into the scaffold. When it appears
 * and when another tab is selected, the page scrolls it to its middle.
 */
export function ZPinnedTabs<Id extends string>({ shouldOpenAtTop, url, ...strip }: ZPinnedTabsProps<Id>) {
  const wanted = url ?? strip.selected
  // A strip that is stuck no longer says where it lies in the page.
  const place = useRef<HTMLDivElement>(null)
  const unwanted = useRef(shouldOpenAtTop ? wanted : null)
  useEffect(() => {
    if (wanted === unwanted.current) return
    unwanted.current = null
    return scrollIntoSight(place.current, { alignment: 0.5 })
  }, [wanted])
  return (
    <>
      <div ref={place} className="-mb-12 h-12" />
      <div className="sticky top-0 z-1 bg-surface-subtle">
        <ZTabStrip {...strip} />
      </div>
    </>
  )
}
