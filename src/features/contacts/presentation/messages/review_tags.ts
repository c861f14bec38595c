import type { StatusMeta } from '~/core/statics/status_meta'

export const REVIEW_TAGS: ReadonlyMap<string, StatusMeta> = new Map([
  ['pending', { label: 'در حال بررسی', tone: 'warning' }],
  ['approved', { label: 'تأییدشده', tone: 'success' }],
  ['rejected', { label: 'تأییدنشده', tone: 'danger' }],
])

export const reviewTag = (status: string): StatusMeta => REVIEW_TAGS.get(status) ?? { label: status, tone: 'warning' }
