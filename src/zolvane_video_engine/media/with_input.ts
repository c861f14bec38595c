import type { Input } from 'mediabunny'
import { withContent } from './open_input'
import { readMedia } from './read_media'

/** `withContent` for a path. */
export async function withInput<T>(path: string, use: (input: Input) => Promise<T>): Promise<T> {
  return withContent(await readMedia(path), use)
}
