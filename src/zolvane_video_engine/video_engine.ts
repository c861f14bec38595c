// The engine's one door. Every operation fetches its own code, so that a caller of `probe` loads no compositor.
import { loadScript } from '~/platform/network/load_script'
import type { FrameOptions } from './media/frames'
import type { MediaInfo } from './media/probe'

export type { FrameOptions, MediaInfo }

/** Times are in seconds. Failures are `EngineError`s; a path is what `readMedia` takes. */
export const videoEngine = {
  async probe(path: string): Promise<MediaInfo> {
    return (await loadScript(import('./media/probe'))).probe(path)
  },

  /** Upright JPEG files in the order of the positions. The caller frees each with `files.free`. */
  async frames(path: string, positions: readonly number[], options: FrameOptions = {}): Promise<string[]> {
    if (positions.length === 0) return []
    return (await loadScript(import('./media/frames'))).frames(path, positions, options)
  },
}

export type VideoEngine = typeof videoEngine
