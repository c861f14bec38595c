import type { Input } from 'mediabunny'
import { useInput } from './open_input'
import { readMedia } from './read_media'

/** `useInput` for a path. */
export async function withInput<T>(path: string, use: (input: Input) => Promise<T>): Promise<T> {
  return useInput(await readMedia(path), use)
}
