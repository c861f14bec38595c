import { padTwo } from '~/core/utils/number'
import type { PostMedia } from '~/features/content_calendar/exports'

export function postCaptionText(title: string, caption: string): string {
  return [title.trim(), caption.trim()].filter(Boolean).join('\n\n')
}

/** The files of a post, numbered in its order; a cover follows its video. */
export function postFiles(media: readonly PostMedia[]): { name: string; url: string | null }[] {
  return media.flatMap(({ kind, url, coverUrl }, index) => {
    const number = padTwo(index + 1)
    const file = { name: `${number}.${extension(url, kind === 'video' ? 'mp4' : 'jpg')}`, url }
    if (kind !== 'video' || !coverUrl) return file
    return [file, { name: `${number}-cover.${extension(coverUrl, 'jpg')}`, url: coverUrl }]
  })
}

function extension(url: string | null, fallback: string) {
  return /\.([a-zA-Z0-9]+)(?:\?.*)?$/.exec(url ?? '')?.[1]?.toLowerCase() ?? fallback
}
