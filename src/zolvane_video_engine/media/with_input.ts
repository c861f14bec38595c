import type { Input } from 'mediabunny'
import { failsAs } from '../engine_error'
import { openInput } from './open_input'
import { readMedia } from './read_media'

/** Opens the file for as long as `use` runs. A failure without a code of its own is "unsupported". */
export async function withInput<T>(path: string, use: (input: Input) => Promise<T>): Promise<T> {
  const input = openInput(await readMedia(path))
  try {
    return await failsAs('unsupported', use(input))
  } finally {
    input.dispose()
  }
}
