import { type ReactNode, useRef } from 'react'
import { useDisplay } from '~/platform/device/display'
import { ZTabStrip, type ZTabStripProps } from './z_tab_strip'

interface ZPinnedTabsProps<Id extends string> extends Omit<ZTabStripProps<Id>, 'className'> {
  /** What the selected tab shows. */
  children: ReactNode
}

/**
 * Tabs whose strip stays at the top while their page scrolls past it; put them directly into the scaffold. A choice
 * leaves the strip where it is, and the other tab begins right below.
 */
export function ZPinnedTabs<Id extends string>({ children, ...tabs }: ZPinnedTabsProps<Id>) {
  const height = useDisplay(({ textScale }) => Math.max(48, 20 * textScale + 20))
  const strip = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLDivElement>(null)

  function choose(id: Id) {
    const page = strip.current?.closest('.scroller')
    if (page && strip.current && panel.current && id !== tabs.selected) {
      const { bottom } = strip.current.getBoundingClientRect()
      // Not after the change: the browser would then scroll back to where the old tab was read.
      page.scrollTop -= Math.max(0, bottom - panel.current.getBoundingClientRect().top)
      // Else a tab with little to show, or nothing yet, would let the page slide down, also when the keyboard closes.
      const rest = innerHeight - page.getBoundingClientRect().bottom + bottom
      panel.current.style.minHeight = `calc(100dvh - ${rest}px)`
    }
    tabs.onChanged(id)
  }

  return (
    <>
      <div ref={strip} className="sticky top-0 z-1 bg-surface-subtle">
        <ZTabStrip height={height} {...tabs} onChanged={choose} />
      </div>
      <div ref={panel}>{children}</div>
    </>
  )
}
