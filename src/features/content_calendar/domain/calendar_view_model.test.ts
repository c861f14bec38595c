import { expect, test } from 'vitest'
import { periodAround, shiftPeriod, withWeekView } from './calendar_period'
import { approveBlockReasons, groupPostsByDay, weekOf, weekRangeLabel } from './calendar_view_model'
import { ScheduledPost } from './content_models'

const day = (year: number, month: number, day: number) => ({ year, month, day })

test('a day begins at local midnight, and lists its deleted posts last', () => {
  const postsOn = groupPostsByDay(
    [
      { id: 'deleted', scheduled_at: '2024-07-30T09:00', status: 'skipped' },
      { id: 'evening', scheduled_at: '2024-07-30T18:00' },
      { id: 'midnight', scheduled_at: '2024-07-29T20:30:00Z' },
      { id: 'the day before', scheduled_at: '2024-07-29T20:29:00Z' },
      { id: 'no time' },
    ].map(ScheduledPost.fromJson),
  )
  expect(postsOn(day(1403, 5, 9)).map(({ id }) => id)).toEqual(['midnight', 'evening', 'deleted'])
  expect(postsOn(day(1403, 5, 10))).toEqual([])
})

test.each([
  [day(1403, 5, 6), '۶ تا ۱۲ مرداد ۱۴۰۳'],
  [day(1403, 6, 2), '۲۷ مرداد تا ۲ شهریور ۱۴۰۳'],
  [day(1403, 12, 30), '۲۵ اسفند ۱۴۰۳ تا ۱ فروردین ۱۴۰۴'],
])('the week of %j is %s', (date, label) => {
  expect(weekRangeLabel(weekOf(date)[0] ?? date)).toBe(label)
})

test('only a draft tells why it cannot be approved, a missing channel first', () => {
  const reasons = (status: string) => approveBlockReasons(ScheduledPost.fromJson({ status }), new Date())
  expect(reasons('draft')).toEqual([expect.stringContaining('کانال'), expect.stringContaining('گذشته')])
  expect(reasons('published')).toEqual([])
})

test('a step by a week can lead to the next month, and the week view opens in the month that was shown', () => {
  const today = day(1403, 5, 28)
  expect(shiftPeriod(periodAround(today, true), 1)).toMatchObject({ month: day(1403, 6, 1), focus: day(1403, 6, 4) })
  const nextMonth = shiftPeriod(periodAround(today, false), 1)
  expect(nextMonth.focus).toEqual(today)
  expect(withWeekView(nextMonth, true, today).focus).toEqual(day(1403, 6, 1))
  expect(withWeekView({ ...periodAround(today, false), focus: day(1403, 6, 2) }, true, today).focus).toEqual(today)
})
