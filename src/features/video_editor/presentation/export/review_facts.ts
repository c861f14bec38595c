import { isolateLtr } from '~/core/utils/bidi'
import { toPersianDigits } from '~/core/utils/number'
import { docDuration, type EditorDoc } from '../../model/editor_doc'
import { faSeconds, formatBytes, limitText } from '../../model/number_texts'
import { estimateDocBytes, finalFrame } from '../../model/output'

export function reviewFacts(doc: EditorDoc, limit: number): [label: string, value: string][] {
  const { width, height } = finalFrame(doc)
  return [
    ['مدت', durationText(docDuration(doc), limit)],
    ['رسانه‌ها', mediaText(doc)],
    ['لایه‌ها', layersText(doc)],
    ['اندازهٔ خروجی', isolateLtr(toPersianDigits(`${width} × ${height}`))],
    ['حجم تقریبی', formatBytes(estimateDocBytes(doc))],
  ]
}

export function durationText(seconds: number, limit: number): string {
  return `${faSeconds(seconds)} از ${limitText(limit)} ثانیه`
}

export function mediaText({ project: { clips } }: EditorDoc): string {
  const videos = clips.filter(({ kind }) => kind === 'video').length
  return toPersianDigits(`${videos} ویدیو · ${clips.length - videos} عکس`)
}

function layersText({ project }: EditorDoc): string {
  const kinds = [
    [project.textClips, 'متن'],
    [project.imageOverlays, 'تصویر'],
    [project.audioSources, 'صدا'],
    [project.muteRanges, 'بازهٔ بی‌صدا'],
  ] as const
  // A line never ends between a number and what it counts.
  const parts = kinds.flatMap(([{ length }, name]) => (length > 0 ? `${toPersianDigits(length)}\u00a0${name}` : []))
  return parts.join(' · ') || 'بدون لایه'
}
