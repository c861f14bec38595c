import { toPersianDigits } from '~/core/utils/number'
import { limits } from '~/zolvane_video_engine/project/limits'
import type { EditorDoc } from './editor_doc'

export function atMost(count: number, things: string): string {
  return `حداکثر ${toPersianDigits(count)} ${things} مجاز است.`
}

const layers = {
  textClips: [limits.texts, 'متن'],
  imageOverlays: [limits.imageOverlays, 'تصویر روی ویدیو'],
  videoOverlays: [limits.videoOverlays, 'ویدیو روی ویدیو'],
  audioSources: [limits.audioSources, 'فایل صدا'],
  audioClips: [limits.audioClips, 'قطعهٔ صدا'],
  muteRanges: [limits.muteRanges, 'بازهٔ بی‌صدا'],
} as const

/** Why no further layer of that kind can be added, copied or split off; null while there is room. */
export function limitNotice(doc: EditorDoc, kind: keyof typeof layers): string | null {
  const [most, name] = layers[kind]
  return doc.project[kind].length >= most ? atMost(most, name) : null
}
