/** The pages that a link may lead to: the route table without sign-in, the terms and the recorder. */
export const LINKABLE_PATHS = [
  '/',
  '/filing',
  '/leads',
  '/contacts',
  '/more',
  '/content-calendar',
  '/video-library',
  '/post-studio',
  '/ai-tools',
  '/ai-portrait',
  '/listings',
  '/listings/new',
  '/listings/:id/edit',
  '/listings/drafts/:id',
  '/listing-studio',
  '/listing-tour-3d',
  '/social-accounts',
  '/ads',
  '/website',
  '/business-card',
  '/reviews',
  '/brand',
  '/billing',
  '/billing/payment',
  '/notifications',
  '/support-tickets',
  '/guide',
  '/account/security',
  '/onboarding',
]

/** Turns a link of the server into a location of the app; null for a malformed, foreign or unknown one. */
export function routeFromHref(href: string, panelUrl: string): string | null {
  const link = href.trim()
  const tail = link.startsWith('/') ? link : tailOnPanel(link, new URL(panelUrl))
  if (tail === null) return null
  const [, rawPath = '', query] = /^([^?#]*)(?:\?([^#]*))?/.exec(tail) ?? []
  const path = rawPath.replace(/\/+$/, '') || '/'
  if (!matchesKnownRoute(path)) return null
  return query ? `${path}?${query}` : path
}

/** The path and query of a web link on the panel's host. */
function tailOnPanel(link: string, panel: URL): string | null {
  if (!/^https?:\/\//i.test(link) || !URL.canParse(link)) return null
  const url = new URL(link)
  const isOnPanel = url.hostname === panel.hostname && (panel.port === '' || url.port === panel.port)
  return isOnPanel ? url.pathname + url.search : null
}

function matchesKnownRoute(path: string): boolean {
  const segments = path.split('/')
  return LINKABLE_PATHS.map(pattern => pattern.split('/')).some(
    pattern =>
      pattern.length === segments.length &&
      pattern.every((part, index) => (part.startsWith(':') ? segments[index] !== '' : part === segments[index])),
  )
}
