// What the page and `sound_maker.worker.ts` say to each other.
import type { EngineErrorCode } from '../engine_error'
import type { MainClip } from '../project/video_project'

/** What decides a sound's samples, and so names it in the cache. Volume, fades and place come later, and cost little. */
export interface SoundRecipe {
  readonly clip: MainClip
  /** How much of it is made, in play time. */
  readonly length: number
  /** 2 is an octave higher. */
  readonly pitch: number
}

export type SoundOrder =
  | { readonly type: 'sound'; readonly recipe: SoundRecipe; readonly content: Blob }
  | { readonly type: 'peaks'; readonly content: Blob; readonly count: number }
  | { readonly type: 'stop' }

export type SoundAnswer =
  { readonly result: unknown } | { readonly failure: { readonly code: EngineErrorCode; readonly message: string } }
