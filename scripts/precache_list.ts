import type { Plugin } from 'vite'

/** Tells the service worker what to keep from the start: the frame, the named chunks with all that they import, the fonts. */
export function precacheList(chunkNames: string[]) {
  const needed = new Set<string>()
  const plugin: Plugin = {
    name: 'precache-list',
    generateBundle(_, bundle) {
      const add = (fileName: string) => {
        const chunk = bundle[fileName]
        if (chunk?.type !== 'chunk' || needed.has(fileName)) return
        needed.add(fileName)
        chunk.imports.forEach(add)
      }
      for (const chunk of Object.values(bundle)) {
        if (chunk.type === 'chunk' && (chunk.isEntry || chunkNames.includes(chunk.name))) add(chunk.fileName)
      }
    },
  }
  const keepNeeded = <Entry extends { url: string }>(entries: Entry[]) => ({
    manifest: entries.filter(({ url }) => !url.endsWith('.js') || needed.has(url)),
  })
  return { plugin, keepNeeded }
}
