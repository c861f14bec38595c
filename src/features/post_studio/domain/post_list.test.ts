import { expect, test } from 'vitest'
import { ScheduledPost } from '~/features/content_calendar/exports'
import { buildPostCopy, filterVisiblePosts, postListRange } from './post_list'

const POSTS = ['draft', 'scheduled', 'published', 'skipped', 'failed', 'archived'].map(status =>
  ScheduledPost.fromJson({ status, title: `x${status}x`, caption: 'abc' }),
)

test.each([
  ['all', ' ', ['draft', 'scheduled', 'published', 'failed', 'unknown']],
  ['unpublished', '', ['scheduled', 'failed', 'unknown']],
  ['all', ' DRAFT ', ['draft']],
  ['all', 'abc', []],
] as const)('the filter %s with the search "%s" shows %j', (filter, search, statuses) => {
  expect(filterVisiblePosts(POSTS, filter, search).map(({ status }) => status)).toEqual(statuses)
})

test.each([
  ['پونک (کپی) ', 'پونک (کپی)'],
  [' ', 'بدون عنوان (کپی)'],
])('the copy of "%s" is "%s"', (title, expected) => {
  expect(buildPostCopy(ScheduledPost.fromJson({ title })).title).toBe(expected)
})

test('the last day of a leap year ends with the new year', () => {
  expect(postListRange({ year: 1403, month: 12, day: 30 })).toEqual({
    from: '2025-03-19T20:30:00.000Z',
    to: '2025-03-20T20:30:00.000Z',
  })
})
