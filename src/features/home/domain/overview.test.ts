import { describe, expect, test } from 'vitest'
import { OnboardingStep } from '~/core/account/onboarding'
import { nextSetupAction } from './first_run'
import { buildOverviewData, OverviewPost, percentageChange } from './overview_data'
import { buildFilingSummary, FilingOverviewAd } from './overview_filing'

const NOW = Date.UTC(2026, 5, 1)
const HOUR = 3_600_000
const DAY = 24 * HOUR
const at = (offsetMs: number) => new Date(NOW + offsetMs).toISOString()
const post = (scheduled_at: string, status = 'published') => OverviewPost.fromJson({ id: status, scheduled_at, status })

describe('the figures', () => {
  test.each([
    [0, 0, 0],
    [3, 0, 100],
    [1, 4, -75],
    [5, 8, -37],
    [29, 40, -28],
    [999, 1000, 0],
  ])('%i now and %i before are a change of %i percent', (current, previous, change) => {
    expect(percentageChange(current, previous)).toBe(change)
  })

  test('a period includes its start and the present moment, but no unreadable time', () => {
    const offsets = [1, 0, -7 * DAY, -7 * DAY - 1, -30 * DAY, -30 * DAY - 1, -42 * DAY, -42 * DAY - 1, -60 * DAY - 1]
    const times = [...offsets.map(at), '', '5']
    const { stats, leadTrend } = buildOverviewData({
      leads: { items: times.map(createdAt => ({ id: '', createdAt, unreadCount: 2 })), total: 90 },
      posts: [post(at(-DAY)), post(at(-DAY), 'scheduled'), post(at(-31 * DAY)), post(at(-60 * DAY))],
      nowMs: NOW,
    })
    expect(stats.map(({ kind, value, change }) => [kind, value, change])).toEqual([
      ['published', 1, -50],
      ['leads', 90, null],
      ['newLeads', 4, 33],
      ['unreadMessages', 22, null],
    ])
    expect(leadTrend?.map(point => point.value)).toEqual([1, 2, 0, 0, 1, 2])
  })

  test('the next five posts are upcoming whatever their status, and a past draft is activity too', () => {
    const build = (posts: OverviewPost[]) => buildOverviewData({ leads: null, posts, nowMs: NOW })
    const { upcoming } = build([...[6, 2, 0, -1, 5, 3, 4].map(days => post(at(days * DAY), 'failed')), post('soon')])
    expect(upcoming?.map(one => one.scheduledAt)).toEqual([0, 2, 3, 4, 5].map(days => at(days * DAY)))
    expect([build([]).hasActivity, build([post(at(-DAY), 'draft')]).hasActivity]).toEqual([false, true])
  })
})

describe('the feed', () => {
  const summary = (times: string[]) => {
    const ads = times.map((firstSeenAt, index) => FilingOverviewAd.fromJson({ id: `${index}`, firstSeenAt }))
    return buildFilingSummary(ads, 0, 0, NOW)
  }

  test('an ad is fresh from a day ago to an hour ahead; the newest keep the order of the server at a tie', () => {
    const { fresh, latest } = summary([at(-DAY - 1), at(-DAY), '', at(HOUR), at(HOUR), at(HOUR + 1)])
    expect(fresh).toBe(3)
    expect(latest.map(ad => ad.id)).toEqual(['5', '3', '4'])
  })

  test.each([
    [100, 0, true],
    [99, 0, false],
    [99, 1, false],
  ])('after a page with %i fresh and %i old ads there may be more fresh ones: %s', (fresh, old, atLeast) => {
    expect(summary([...Array(fresh).fill(at(0)), ...Array(old).fill(at(-2 * DAY))]).freshAtLeast).toBe(atLeast)
  })
})

test.each([
  [[], null, null],
  [['todo', 'current', 'current'], '/brand', { title: '1', href: '/brand', done: 0, total: 3 }],
  [['done', 'other', 'todo'], null, { title: '1', href: '/onboarding', done: 1 }],
  [['todo'], '//evil.example/brand', { href: '/onboarding' }],
  [['done'], '/brand', { kind: 'firstContent', href: '/video-library' }],
])('the steps %j with the link %s lead to %j', (statuses, href, action) => {
  const steps = statuses.map((status, index) => OnboardingStep.fromJson({ id: '', title: `${index}`, status, href }))
  expect(nextSetupAction(steps, 'https://panel.example')).toEqual(action && expect.objectContaining(action))
})
