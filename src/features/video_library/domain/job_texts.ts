import { type ContentJob, isTextOnly } from './video_models'

const BADGES = {
  queued: { label: 'در صف', tone: 'neutral' },
  running: { label: 'در حال ساخت', tone: 'brand' },
  done: { label: 'آماده', tone: 'success' },
  textOnly: { label: 'فقط متن', tone: 'warning' },
  failed: { label: 'ناموفق', tone: 'danger' },
  unknown: { label: 'نامشخص', tone: 'neutral' },
} as const

export const statusBadge = (job: ContentJob) => BADGES[isTextOnly(job) ? 'textOnly' : job.status]

export function textOnlyMessage({ postId, videoError }: ContentJob): string {
  const place = postId ? ' و در تقویم نشست' : ''
  const cause = videoError ? ` ساختِ ویدیو ناموفق بود: ${videoError.replace(/\.$/, '')}` : ' ویدیو ساخته نشد'
  return `متن این ویدیو آماده شد${place}، ولی${cause}.`
}
