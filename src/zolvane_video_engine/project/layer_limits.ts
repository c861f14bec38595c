import { toPersianDigits } from '~/core/utils/number'
import { limits } from './limits'

/** How many layers of each kind a project may hold, and what the agent calls them. */
export const layerLimits = {
  videoOverlays: [limits.videoOverlays, 'ویدیو روی ویدیو'],
  textClips: [limits.texts, 'متن'],
  imageOverlays: [limits.imageOverlays, 'تصویر روی ویدیو'],
  audioSources: [limits.audioSources, 'فایل صدا'],
  audioClips: [limits.audioClips, 'قطعهٔ صدا'],
  muteRanges: [limits.muteRanges, 'بازهٔ بی‌صدا'],
} as const

export type LayerKind = keyof typeof layerLimits

export function atMost(count: number, things: string): string {
  return `حداکثر ${toPersianDigits(count)} ${things} مجاز است.`
}
