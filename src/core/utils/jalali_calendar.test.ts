import { expect, test } from 'vitest'
import {
  addJalaliDays,
  fromJalali,
  gregorianToJdn,
  jalaliDayOfWeek,
  jalaliDaysInMonth,
  jalaliKey,
  toJalali,
} from './jalali_calendar'

test('agrees with the Persian calendar of Intl on every day of a century, in both directions', () => {
  const persian = new Intl.DateTimeFormat('en-u-ca-persian', { year: 'numeric', month: 'numeric', day: 'numeric' })
  const wrong: string[] = []
  for (let days = 0; days < 36_525; days++) {
    const noon = new Date(1980, 0, 1 + days, 12)
    const [month, day, year] = persian.format(noon).split(/\D+/)
    const date = toJalali(noon)
    const isRight =
      jalaliKey(date) === `${year}/${month}/${day}` &&
      jalaliDayOfWeek(date) === (noon.getDay() + 1) % 7 &&
      fromJalali(date).toDateString() === noon.toDateString()
    if (!isRight) wrong.push(noon.toDateString())
  }
  expect(wrong).toEqual([])
})

test('the last month has 30 days only in leap years', () => {
  expect([1399, 1403, 1404, 1407, 1408].map(year => jalaliDaysInMonth(year, 12))).toEqual([30, 30, 29, 29, 30])
  expect([6, 7, 11].map(month => jalaliDaysInMonth(1404, month))).toEqual([31, 30, 30])
})

test('counts days as Julian Day Numbers, also backwards over the new year', () => {
  expect(gregorianToJdn(2000, 1, 1)).toBe(2_451_545)
  expect(addJalaliDays({ year: 1403, month: 1, day: 1 }, -1)).toEqual({ year: 1402, month: 12, day: 29 })
})
