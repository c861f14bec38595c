import type { MediaKind } from '~/core/media/media_rules'
import type { PickedMedia } from '~/core/media/profile_media_service'
import type { ScheduledPost } from '~/features/content_calendar/exports'
import type { PostProblems } from '../../domain/post_draft'
import { formSignature, type PostForm } from '../../domain/post_form'

export const STEP_LABELS = ['عکس و ویدیو', 'متن پست', 'بررسی و انتشار']

export type ProblemKey = keyof PostProblems
export const PROBLEM_STEPS: Record<ProblemKey, number> = { media: 0, title: 1, schedule: 2, channels: 2 }

export type ComposerLoad = { status: 'loading' | 'notFound' | 'ready' } | { status: 'failed'; error: unknown }

/** A photo or a video that the agent has chosen or made, and that is not in the post yet. */
export type PendingMedia = {
  readonly id: number
  readonly kind: MediaKind
  /** Null until it is picked. */
  readonly file: PickedMedia | null
} & (
  | { readonly status: 'uploading'; readonly progress: number }
  | { readonly status: 'failed'; readonly message: string; readonly canRetry: boolean }
)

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
  pending: readonly PendingMedia[]
  isAiBusy: boolean
  isSuggesting: boolean
  usesBrandVoice: boolean
  isDownloading: boolean
}

export function isDirty({ load, form, baseline, pending }: ComposerState): boolean {
  return load.status === 'ready' && (pending.length > 0 || formSignature(form) !== baseline)
}

export const isUploading = ({ pending }: ComposerState): boolean => pending.some(({ status }) => status === 'uploading')

const NOUNS = { image: 'عکس', video: 'ویدیو' }

/** Why the post would go out without something that belongs to it. */
export function pendingProblem({ pending }: ComposerState): string | null {
  const first = pending.find(({ status }) => status !== 'uploading') ?? pending[0]
  if (!first) return null
  const noun = `یک ${NOUNS[first.kind]}`
  return first.status === 'failed'
    ? `${noun} بارگذاری نشده است؛ دوباره بفرستید یا حذفش کنید.`
    : `${noun} هنوز در حال بارگذاری است؛ پس از پایان آن ذخیره کنید.`
}
