// The feed loads photos only from the classifieds services' own hosts. In the demo those are reserved names that
// nobody serves (see `.env.demo`), so the service worker answers for them with the demo server's drawn pictures.
import { registerRoute } from 'workbox-routing'
import { pictureAt } from '../../../../server/pictures/picture'

declare const self: ServiceWorkerGlobalScope

export function serveDemoPictures(): void {
  registerRoute(
    ({ url }) => url.hostname.endsWith('-images.example'),
    async ({ url }) => {
      const picture = pictureAt(url.pathname)
      return new Response(picture, { status: picture ? 200 : 404 })
    },
  )
  self.addEventListener('message', event => {
    if (event.data?.type === 'claim') event.waitUntil(self.clients.claim())
  })
}
