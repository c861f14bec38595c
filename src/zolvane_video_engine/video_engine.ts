// The engine's one door. Every operation fetches its own code, so that a caller of `probe` loads no compositor.
import { loadScript } from '~/platform/network/load_script'
import type { FrameOptions } from './media/frames'
import type { MediaInfo } from './media/probe'
import { limits } from './project/limits'
import type { VoiceRecording } from './sound/recorder'

export type { FrameOptions, MediaInfo, VoiceRecording }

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

  /** The loudest sample, 0..1, in each of `count` equal stretches. Fails for a file without sound. */
  async peaks(path: string, count = 400): Promise<number[]> {
    return (await loadScript(import('./sound/peaks'))).peaks(path, count)
  },

  /** Opens the microphone. The take is paused, measured, stopped and cancelled through what this returns. */
  async startRecording(path: string, maxSeconds: number = limits.duration): Promise<VoiceRecording> {
    return (await loadScript(import('./sound/recorder'))).startRecording(path, maxSeconds)
  },
}

export type VideoEngine = typeof videoEngine
