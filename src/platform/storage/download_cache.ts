// Cache Storage exists only on https, and the phone may be full or clear it: then a file is simply fetched again.
const NAME = 'downloads'
const MAX_FILES = 4

/** The last few downloaded files, each under its full address and only when it is whole. Nothing here fails. */
export const downloadCache = {
  async read(url: string): Promise<Blob | null> {
    try {
      const content = await (await caches.match(url, { cacheName: NAME }))?.blob()
      return content?.size ? content : null
    } catch {
      return null
    }
  },

  async clear(): Promise<void> {
    try {
      await caches.delete(NAME)
    } catch {
      // Where there is no storage, nothing was kept.
    }
  },

  async keep(url: string, content: Blob): Promise<void> {
    try {
      const cache = await caches.open(NAME)
      await cache.put(url, new Response(content))
      await Promise.all((await cache.keys()).slice(0, -MAX_FILES).map(old => cache.delete(old)))
    } catch {
      // The caller has the file; only its next opening is slower.
    }
  },
}
