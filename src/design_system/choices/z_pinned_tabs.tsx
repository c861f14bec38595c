import { useEffect, useRef } from 'react'
import { scrollIntoSight } from '../page/scroll_into_sight'
import { ZTabStrip, type ZTabStripProps } from './z_tab_strip'

/**
 * A tab strip that stays at the top while its page scrolls past it; put it directly into the scaffold. When it appears
 * and when another tab is selected, the page scrolls it to its middle.
 */
export function ZPinnedTabs<Id extends string>(strip: Omit<ZTabStripProps<Id>, 'className'>) {
  // A strip that is stuck no longer says where it lies in the page.
  const place = useRef<HTMLDivElement>(null)
  useEffect(() => scrollIntoSight(place.current, { alignment: 0.5 }), [strip.selected])
  return (
    <>
      <div ref={place} className="-mb-12 h-12" />
      <div className="sticky top-0 z-1 bg-surface-subtle">
        <ZTabStrip {...strip} />
      </div>
    </>
  )
}
