import { toPersianDigits } from '~/core/utils/number'
import { limits } from './limits'
import { curveProblem, isValidSpeed, SPEED_OUT_OF_RANGE } from './speed_curve'
import { sequenceDuration } from './timeline'
import type { ClipKind, MainClip, VideoProject } from './video_project'

/** Far less than a frame: what rounding may add to a track that was filled to its limit. */
const DURATION_SLACK = 0.001

/** Why the project cannot be built. Layers that lie past the end are no problem: they are cut. */
export function projectProblems(project: VideoProject, maxDuration: number = limits.duration): string[] {
  const { clips, videoOverlays } = project
  const problems = [
    sequenceDuration(clips) > maxDuration + DURATION_SLACK &&
      `مدت ویدیو باید حداکثر ${toPersianDigits(Math.floor(maxDuration))} ثانیه باشد؛ کلیپ‌ها را کوتاه کنید.`,
    clips.length === 0 && 'دست‌کم یک ویدیو یا عکس اضافه کنید.',
    ...[...clips, ...videoOverlays.map(({ clip }) => clip)].map(clipProblem),
    project.audioSources.some(({ duration }) => duration <= 0) && 'مدت یکی از صداها معلوم نیست؛ آن را حذف کنید.',
    ...countProblems(project),
  ]
  return [...new Set(problems.filter(problem => typeof problem === 'string'))]
}

function clipProblem(clip: MainClip) {
  const length = clip.kind === 'image' ? clip.duration : clip.sourceEnd - clip.sourceStart
  if (length <= 0) return 'مدت یکی از کلیپ‌ها معلوم نیست؛ آن را حذف کنید و دوباره اضافه کنید.'
  if (clip.kind === 'image') return null
  if (clip.speedPoints) return curveProblem(clip.speedPoints)
  return isValidSpeed(clip.speed) ? null : SPEED_OUT_OF_RANGE
}

function countProblems(project: VideoProject) {
  const clipsOf = (kind: ClipKind) => project.clips.filter(clip => clip.kind === kind)
  const counts = [
    [clipsOf('video'), limits.videos, 'ویدیو'],
    [clipsOf('image'), limits.photos, 'عکس'],
    [project.videoOverlays, limits.videoOverlays, 'ویدیوی روی ویدیو'],
    [project.textClips, limits.texts, 'متن'],
    [project.imageOverlays, limits.imageOverlays, 'تصویر روی ویدیو'],
    [project.audioSources, limits.audioSources, 'فایل صدا'],
    [project.audioClips, limits.audioClips, 'قطعهٔ صدا'],
    [project.muteRanges, limits.muteRanges, 'بازهٔ بی‌صدا'],
    [project.captions.words, limits.captionWords, 'کلمهٔ زیرنویس'],
  ] as const
  return counts.map(([items, most, name]) => items.length > most && `حداکثر ${toPersianDigits(most)} ${name} مجاز است.`)
}
