import type { JsonObject } from '~/core/network/json'
import { countCodePoints } from '~/core/utils/characters'
import type { PostMedia } from '~/features/content_calendar/exports'
import type { PostAiDraft } from './post_ai'
import { MAX_PHOTOS } from './post_draft'

export const MAX_NARRATION_LENGTH = 4000
const MAX_TOUR_PHOTOS = 4

/** What a tool works on. */
export interface PostContent {
  readonly title: string
  readonly caption: string
  readonly media: readonly PostMedia[]
}

export function narrationOf({ kind, text }: PostAiDraft, { title, caption }: PostContent): string {
  if (kind === 'property_video') return caption
  return text ?? [title, caption].filter(part => part.trim() !== '').join('\n\n')
}

function inputLimit({ kind, hasSlides }: PostAiDraft): number {
  if (kind === 'property_video') return MAX_TOUR_PHOTOS
  return hasSlides ? MAX_PHOTOS : 1
}

/** The addresses that the tool may use, each once and in the post's order. */
export function availableMedia(draft: PostAiDraft, media: readonly PostMedia[]): string[] {
  const takesVideos = draft.kind !== 'furniture' && inputLimit(draft) === 1
  const usable = media.filter(({ kind }) => kind === 'image' || (takesVideos && kind === 'video'))
  return [...new Set(usable.flatMap(({ url }) => (url ? [url] : [])))]
}

/** Returns the chosen media in the post's order, not in the order of the taps. */
export function chosenInputs(draft: PostAiDraft, media: readonly PostMedia[]): string[] {
  const { picked } = draft
  const available = availableMedia(draft, media)
  return picked ? available.filter(url => picked.includes(url)) : available.slice(0, inputLimit(draft))
}

/** The choice after a tap on a tile. */
export function pickedAfterTap(draft: PostAiDraft, media: readonly PostMedia[], url: string): PostAiDraft['picked'] {
  const limit = inputLimit(draft)
  if (limit === 1) return [url]
  const chosen = chosenInputs(draft, media)
  if (chosen.includes(url)) return chosen.filter(other => other !== url)
  return chosen.length < limit ? [...chosen, url] : draft.picked
}

/** The first reason why the request may not be sent. */
export function draftProblem(draft: PostAiDraft, post: PostContent): string | null {
  const { kind } = draft
  const inputs = chosenInputs(draft, post.media)
  if (inputs.length === 0 || inputs.some(url => url.trim() === '')) return 'رسانهٔ مقصد را انتخاب کنید.'
  if (kind === 'furniture') return null
  const length = countCodePoints(narrationOf(draft, post).trim())
  if (length === 0 || length > MAX_NARRATION_LENGTH) return 'متن گویندگی باید بین ۱ تا ۴۰۰۰ نویسه باشد.'
  if (kind === 'voice_clone' && !draft.referenceUrl) return 'نمونهٔ صدای خود را بارگذاری کنید.'
  if (kind !== 'property_video') return null
  if (inputs.length > MAX_TOUR_PHOTOS) return 'حداکثر چهار عکس ملک انتخاب کنید.'
  return draft.hasPresenter && !draft.presenterUrl ? 'پرترهٔ مجری را انتخاب کنید.' : null
}

export function draftBody(draft: PostAiDraft, post: PostContent): JsonObject {
  const { kind, style, maskUrl, hasPresenter } = draft
  const inputs = chosenInputs(draft, post.media)
  const input = inputLimit(draft) > 1 ? { input_urls: inputs } : { input_url: inputs[0] }
  if (kind === 'furniture') return { kind, ...input, style, ...(maskUrl && { mask_url: maskUrl }) }
  const spoken = { kind, text: narrationOf(draft, post).trim(), ...input }
  if (kind === 'ai_voice') return spoken
  if (kind === 'voice_clone') return { ...spoken, reference_url: draft.referenceUrl }
  if (!hasPresenter) return { ...spoken, presenter_mode: 'none' }
  return { ...spoken, presenter_mode: 'portrait', presenter_portrait_url: draft.presenterUrl }
}
