import { expect, test } from 'vitest'
import { MAX_PHOTO_BYTES } from '~/core/media/media_rules'
import { statusBadge, textOnlyMessage } from './job_texts'
import { ContentJob, canRetryVideo, hasAnyEnded, isReady, retryCost, VideoQuote } from './video_models'
import { EMPTY_ORDER, isOrderDirty, sizeRefusal, type VideoOrder, videoJson, videoRequestErrors } from './video_order'

const order = (change: Partial<VideoOrder>): VideoOrder => ({ ...EMPTY_ORDER, ...change })

test.each([
  [{ status: 'done', video_url: '/a.mp4', video_error: 'x' }, 'آماده', true, false],
  [{ status: 'done', video_url: '' }, 'فقط متن', false, false],
  [{ status: 'done', video_url: '', video_error: 'x' }, 'فقط متن', false, true],
  [{ status: 'failed', video_url: '/a.mp4', video_error: 'x' }, 'ناموفق', false, false],
  [{ status: 'archived' }, 'نامشخص', false, false],
])('the job %j is «%s»; ready: %s, its video can be retried: %s', (members, ...expected) => {
  const job = ContentJob.fromJson(members)
  expect([statusBadge(job).label, isReady(job), canRetryVideo(job)]).toEqual(expected)
})

test.each([
  [{}, 'متن این ویدیو آماده شد، ولی ویدیو ساخته نشد.'],
  [
    { post_id: '7', video_error: 'صدا نبود.' },
    'متن این ویدیو آماده شد و در تقویم نشست، ولی ساختِ ویدیو ناموفق بود: صدا نبود.',
  ],
])('a job that has no video says why: %j', (members, message) => {
  expect(textOnlyMessage(ContentJob.fromJson(members))).toBe(message)
})

test.each([
  [{ credits: 20, video_credits: 5.9 }, 5],
  [{ credits: 20, video_credits: 0 }, 0],
  [{ credits: 20 }, 20],
])('a retry at the quote %j costs %i', (members, cost) => {
  expect(retryCost(VideoQuote.fromJson(members))).toBe(cost)
})

test.each([
  ['running', 'failed', true],
  ['queued', 'archived', true],
  ['queued', 'running', false],
  ['done', 'done', false],
  ['running', null, false],
  [null, 'done', false],
])('a job that goes from "%s" to "%s" has just ended: %s', (before, after, hasEnded) => {
  const list = (status: string | null) => (status ? [ContentJob.fromJson({ id: 'a', status })] : [])
  expect(hasAnyEnded(list(before), list(after))).toBe(hasEnded)
})

test.each<[string, Partial<VideoOrder>, string[]]>([
  ['listing', { gender: 'male' }, []],
  ['neighborhood', { portraitUrl: '/p.jpg' }, ['gender', 'neighborhood_text']],
  ['custom', { presenterMode: 'portrait', gender: 'male' }, ['presenter_portrait_url', 'custom_text']],
  ['tip', { gender: 'female', tips: ['a', '  ', 'c'] }, ['tips']],
  ['occasion', { gender: 'female', texts: { occasion: ' ', occasion_text: 'a' } }, ['occasion']],
])('an order of %s with %j lacks %j', (kind, change, fields) => {
  expect(Object.keys(videoRequestErrors(kind, order(change)))).toEqual(fields)
})

test.each<[string, Partial<VideoOrder>, object]>([
  ['listing', { portraitUrl: '/p.jpg' }, { presenter_mode: 'generated', gender: 'male' }],
  ['tip', { tips: [' a', 'b ', 'c'] }, { presenter_mode: 'generated', gender: 'male', tips: [' a', 'b ', 'c'] }],
  [
    'occasion',
    { presenterMode: 'portrait', portraitUrl: '/p.jpg', texts: { occasion: ' نوروز ', occasion_text: ' ' } },
    { presenter_mode: 'portrait', presenter_portrait_url: '/p.jpg', occasion: 'نوروز', media_urls: ['/p.jpg'] },
  ],
])('an order of %s sends only what belongs to it', (kind, change, sent) => {
  const video = videoJson(kind, order({ gender: 'male', ...change }), [])
  expect(video).toStrictEqual({ media_type: 'images', effect_mode: 'enhanced', ...sent })
})

test.each<[Partial<VideoOrder>, boolean]>([
  [{ texts: { occasion: '' } }, false],
  [{ tips: ['', ' ', ''] }, true],
  [{ presenterMode: 'portrait' }, true],
  [{ hasFiles: true }, true],
])('%j is unsaved work: %s', (change, isDirty) => {
  expect(isOrderDirty(order(change))).toBe(isDirty)
})

test('a photo may have exactly 2 MiB, and a video more', () => {
  const [exact, over] = [0, 1].map(more => new File([new Uint8Array(MAX_PHOTO_BYTES + more)], 'a')) as [File, File]
  expect(sizeRefusal(EMPTY_ORDER, [exact])).toBeNull()
  expect(sizeRefusal(EMPTY_ORDER, [exact, over])).toContain('۲ مگابایت')
  expect(sizeRefusal(order({ mediaType: 'video' }), [over])).toBeNull()
})
