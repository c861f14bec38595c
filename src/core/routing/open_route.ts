import type { Navigator } from '~/platform/navigation/navigator'
import { pathOf } from '~/platform/navigation/route_table'

export const TAB_ROOTS = ['/', '/filing', '/leads', '/contacts', '/more']

/** Switches to the tab that begins at `location`; any other page is stacked, so that back returns here. */
export function openRoute(nav: Navigator, location: string): void {
  if (TAB_ROOTS.includes(pathOf(location))) nav.go(location)
  else void nav.push(location)
}
