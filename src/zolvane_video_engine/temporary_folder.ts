import { privateFiles } from '~/platform/storage/private_files'

const ROOT = 'temporary'
/** A finished export must survive a reload, to be uploaded afterwards. */
const KEEP_MS = 24 * 60 * 60 * 1000

/** A path for a new folder, which comes into being with its first file. Its user removes it. */
export function temporaryFolder(prefix: string): string {
  return `${ROOT}/${prefix}${crypto.getRandomValues(new Uint32Array(1))[0]}-${Date.now()}`
}

/** Those that a page left behind when it was killed. */
export async function removeOldTemporaryFolders(): Promise<void> {
  for (const name of await privateFiles.list(ROOT)) {
    const madeAtMs = Number(name.split('-').at(-1))
    if (Date.now() - madeAtMs > KEEP_MS) await privateFiles.removeDirectory(`${ROOT}/${name}`)
  }
}
