import type { StatusMeta } from '~/core/statics/status_meta'
import { isolate, isolateLtr } from '~/core/utils/bidi'
import { formatTime, jalaliMonthName } from '~/core/utils/date_time'
import { tryParseIsoDate } from '~/core/utils/iso_date'
import { addJalaliDays, type JalaliDate, jalaliDayOfWeek, jalaliKey, toJalali } from '~/core/utils/jalali_calendar'
import { toPersianDigits } from '~/core/utils/number'
import { liesAhead, type PostStatus, type ScheduledPost } from './content_models'

export const POST_STATUSES: Record<PostStatus, StatusMeta> = {
  draft: { label: 'پیش‌نویس', tone: 'neutral' },
  scheduled: { label: 'زمان‌بندی‌شده', tone: 'brand' },
  published: { label: 'منتشر شد', tone: 'success' },
  skipped: { label: 'حذف‌شده', tone: 'neutral' },
  failed: { label: 'ناموفق', tone: 'danger' },
  unknown: { label: 'نامشخص', tone: 'neutral' },
}

const MEDIA_LABELS = new Map([
  ['video', 'ویدیو'],
  ['image', 'تصویر'],
  ['slideshow', 'اسلایدشو'],
  ['story', 'استوری'],
])
const KIND_LABELS = new Map([
  ['neighborhood', 'معرفی محله'],
  ['tip', 'نکته'],
  ['listing', 'فایل'],
  ['occasion', 'مناسبت'],
  ['custom', 'اختصاصی'],
])

export const APPROVAL_HINT = 'تا زمان انتشار می‌توانید پست را تأیید کنید؛ حذف و ویرایش همیشه ممکن است.'

export const postMediaLabel = (mediaKind: string): string => MEDIA_LABELS.get(mediaKind) ?? 'رسانه'
export const postKindLabel = (kind: string): string => KIND_LABELS.get(kind) ?? 'محتوا'

/** The posts of one local day: the earliest first, deleted ones last. */
export type PostsByDay = (day: JalaliDate) => readonly ScheduledPost[]

/** A post whose time cannot be read lies on no day. */
export function groupPostsByDay(posts: readonly ScheduledPost[]): PostsByDay {
  const timed = posts.flatMap(post => {
    const moment = tryParseIsoDate(post.scheduledAt)
    return moment ? { post, moment, isSkipped: post.status === 'skipped' } : []
  })
  timed.sort((a, b) => Number(a.isSkipped) - Number(b.isSkipped) || a.moment.getTime() - b.moment.getTime())
  const days = new Map<string, ScheduledPost[]>()
  for (const { post, moment } of timed) {
    const key = jalaliKey(toJalali(moment))
    days.set(key, [...(days.get(key) ?? []), post])
  }
  return day => days.get(jalaliKey(day)) ?? []
}

export function postTimeLabel(post: ScheduledPost): string | null {
  const moment = tryParseIsoDate(post.scheduledAt)
  return moment && formatTime(moment)
}

export const weekStart = (day: JalaliDate): JalaliDate => addJalaliDays(day, -jalaliDayOfWeek(day))

/** Returns the days of the week, from Saturday to Friday. */
export function weekOf(day: JalaliDate): JalaliDate[] {
  return Array.from({ length: 7 }, (_, index) => addJalaliDays(weekStart(day), index))
}

export function weekRangeLabel(first: JalaliDate): string {
  const last = addJalaliDays(first, 6)
  const parts = ({ day, month, year }: JalaliDate) => [day, jalaliMonthName(month), year]
  const ownParts = first.year !== last.year ? 3 : first.month !== last.month ? 2 : 1
  return toPersianDigits([...parts(first).slice(0, ownParts), 'تا', ...parts(last)].join(' '))
}

export const postCountLabel = (count: number): string => (count === 0 ? 'بدون محتوا' : `${toPersianDigits(count)} پست`)

export const morePostsLabel = (count: number): string => isolateLtr(`+${toPersianDigits(count)}`)

/** Isolated, so that a Latin title keeps its order inside a Persian sentence. */
export const quotedTitle = (title: string): string => `«${isolate(title)}»`

/** The conditions of `canApprove` that a draft does not meet. */
export function approveBlockReasons({ status, channels, scheduledAt }: ScheduledPost, now: Date): string[] {
  const reasons: string[] = []
  if (status !== 'draft') return reasons
  if (channels.length === 0) reasons.push('برای تأیید، اول از «ویرایش» یک کانال انتشار انتخاب کنید.')
  if (!liesAhead(scheduledAt, now)) reasons.push('زمان انتشار گذشته است؛ برای تأیید ابتدا زمان پست را ویرایش کنید.')
  return reasons
}
