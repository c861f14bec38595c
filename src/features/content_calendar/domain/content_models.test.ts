import { expect, test } from 'vitest'
import { canApprove, PostMedia, postStudioHref, previewImage, ScheduledPost } from './content_models'

test('a missing member of a post takes its default, and one of the wrong type is an error', () => {
  const post = ScheduledPost.fromJson({ status: 'archived', title: null, media: [{ duration_seconds: 12.9 }] })
  expect(post).toMatchObject({ status: 'unknown', title: '', kind: 'custom', mediaKind: 'image', source: null })
  expect(post.media).toEqual([{ kind: 'image', url: null, coverUrl: null, durationSeconds: 12 }])
  for (const wrong of [{ id: 7 }, { channels: [1] }, { media: ['/a.jpg'] }, { source: 'news' }]) {
    expect(() => ScheduledPost.fromJson(wrong)).toThrow(TypeError)
  }
})

test.each([
  [{}, true],
  [{ status: 'scheduled' }, false],
  [{ channels: [] }, false],
  [{ scheduled_at: '2024-07-30T06:30:00Z' }, false],
  [{ scheduled_at: 'plan 2030' }, false],
])('a draft with %j can be approved: %s', (members, expected) => {
  const draft = { status: 'draft', channels: ['bale'], scheduled_at: '2024-07-30T06:31:00Z', ...members }
  expect(canApprove(ScheduledPost.fromJson(draft), new Date('2024-07-30T06:30:00Z'))).toBe(expected)
})

test.each([
  [[{ kind: 'video', url: '/v.mp4' }, { url: '/m/a.jpg' }], 'https://api.example/m/a.jpg'],
  [[{ url: '/\\evil.example/a.jpg' }], 'https://api.example/\\evil.example/a.jpg'],
  [[{ url: 'https://other.example/a.jpg' }], null],
  [[{}, { url: '/b.jpg' }], null],
])('the preview of %j is %s', (media, expected) => {
  expect(previewImage(media.map(PostMedia.fromJson), 'https://api.example/v1')).toBe(expected)
})

test('the link to the composer writes month and day with two digits', () => {
  expect(postStudioHref({ year: 1403, month: 5, day: 9 })).toBe('/post-studio?date=1403-05-09')
})
