import type { Demo } from '../demo'
import { storeOf } from '../store'
import sampleVideoUrl from './sample_video.mp4?inline'

/** The uploaded files under their paths. */
export const uploadsOf = storeOf((_: Demo) => new Map<string, Blob>())

/** Every demo server has this file, so a <video> also finds it in a browser test, where it asks another server. */
export const SAMPLE_VIDEO_PATH = '/media/videos/sample.mp4'

/** Four seconds of H.264, 320 × 180, without sound. */
export function sampleVideo(): Blob {
  const bytes = atob(sampleVideoUrl.slice(sampleVideoUrl.indexOf(',') + 1))
  return new Blob([Uint8Array.from(bytes, byte => byte.charCodeAt(0))], { type: 'video/mp4' })
}
