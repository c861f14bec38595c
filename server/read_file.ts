import { SEEDED_FILES } from './seeds/files'

const TYPES: Record<string, string> = { jpg: 'image/jpeg', png: 'image/png', mp4: 'video/mp4', m4a: 'audio/mp4' }

/** The content behind a path of `seeds/files.ts`, in Node and in a page alike. */
export async function readSeededFile(path: string): Promise<Blob> {
  const name = SEEDED_FILES.get(path)
  if (!name) throw new Error(`No seeded file has the path ${path}`)
  const content = await ('document' in globalThis ? fromOrigin(path) : fromDisk(name))
  return new Blob([content], { type: TYPES[name.slice(-3)] ?? '' })
}

// Not an import: this module also runs in the page.
const fromDisk = (name: string) =>
  process.getBuiltinModule('node:fs').promises.readFile(`${import.meta.dirname}/files/${name}`)

/** A page's origin has a demo server too, which runs in Node. */
async function fromOrigin(path: string) {
  const reply = await fetch(path)
  if (!reply.ok) throw new Error(`${path} was answered with ${reply.status}`)
  return reply.arrayBuffer()
}
