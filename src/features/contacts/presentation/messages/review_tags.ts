import type { BadgeTone } from '~/core/statics/status_meta'

type Tag = { label: string; tone: BadgeTone }

export const REVIEW_TAGS: ReadonlyMap<string, Tag> = new Map([
  ['pending', { label: 'در حال بررسی', tone: 'warning' }],
  ['approved', { label: 'تأییدشده', tone: 'success' }],
  ['rejected', { label: 'تأییدنشده', tone: 'danger' }],
])

export const reviewTag = (status: string): Tag => REVIEW_TAGS.get(status) ?? { label: status, tone: 'warning' }
