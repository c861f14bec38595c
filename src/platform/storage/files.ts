// A browser has blobs where a phone has paths. This register gives each blob a path such as "/files/7/photo.jpg",
// so that its name and type are read from the path. Nothing of it outlives the page.
const blobs = new Map<string, Blob>()
let count = 0

export const files = {
  /** Keeps `content` until its user calls `free` with the returned path. */
  add(name: string, content: Blob): string {
    const path = `/files/${++count}/${name.replace(/[/\\]/g, '_')}`
    blobs.set(path, content)
    return path
  },

  read(path: string): Blob {
    const content = blobs.get(path)
    if (!content) throw new DOMException(`No file at ${path}`, 'NotFoundError')
    return content
  },

  /** Forgets the file; a picked one stays on the phone. */
  free(path: string): void {
    blobs.delete(path)
  },
}
