import type { PickedMedia } from '~/core/media/profile_media_service'
import type { PostMedia, ScheduledPost } from '~/features/content_calendar/exports'
import type { PostProblems } from '../../domain/post_draft'
import { formSignature, type PostForm } from '../../domain/post_form'

export const STEP_LABELS = ['عکس و ویدیو', 'متن پست', 'بررسی و انتشار']

export type ProblemKey = keyof PostProblems
export const PROBLEM_STEPS: Record<ProblemKey, number> = { media: 0, title: 1, schedule: 2, channels: 2 }

export type ComposerLoad = { status: 'loading' | 'notFound' | 'ready' } | { status: 'failed'; error: unknown }

export type ComposerUpload =
  | { status: 'idle' }
  | { status: 'running'; progress: number }
  /** Sending the same file again can help. */
  | { status: 'retryable'; file: PickedMedia }

export interface ComposerState {
  load: ComposerLoad
  /** The post being edited, as it was loaded; null for a new one. */
  post: ScheduledPost | null
  form: PostForm
  /** The form's signature when it was filled or saved. */
  baseline: string
  step: number
  isBackward: boolean
  problems: PostProblems
  /** The problem to lead the agent to; `count` tells a new report from the last. */
  report: { key: ProblemKey; count: number } | null
  isSaving: boolean
  saveError: string | null
  /** A failed save left a draft on the server, which the next one schedules. */
  isHalfSaved: boolean
  upload: ComposerUpload
  /** A video from the editor that waits for another one to be removed. */
  heldVideo: PostMedia | null
  isAiBusy: boolean
  isSuggesting: boolean
  usesBrandVoice: boolean
  isDownloading: boolean
}

export function isDirty({ load, form, baseline, heldVideo }: ComposerState): boolean {
  return load.status !== 'loading' && (heldVideo !== null || formSignature(form) !== baseline)
}

/** Nothing under way is about to change the media or to send them. */
export function isAtRest({ isSaving, isAiBusy, upload }: ComposerState): boolean {
  return !isSaving && !isAiBusy && upload.status !== 'running'
}
