import { Zip, ZipPassThrough } from 'fflate'

/** An archive without compression, which photos and videos would not gain from. It never holds a whole file in memory. */
export async function zipFiles(files: readonly File[], name: string): Promise<File> {
  const parts: Blob[] = []
  const zip = new Zip((error, bytes) => {
    if (error) throw error
    parts.push(new Blob([bytes as Uint8Array<ArrayBuffer>]))
  })
  for (const file of files) {
    const entry = new ZipPassThrough(file.name)
    zip.add(entry)
    await file.stream().pipeTo(new WritableStream({ write: bytes => entry.push(bytes) }))
    entry.push(new Uint8Array(), true)
  }
  zip.end()
  return new File(parts, name, { type: 'application/zip' })
}
