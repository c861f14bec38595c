import { DAY_MS } from './durations'

// Borkowski's integer algorithm for the Persian calendar, exact for the Jalali years −61 to 3177.
// Days are counted as Julian Day Numbers.

/** A plain object, which providers compare by content. Other code uses `isSameJalaliDate`, or `jalaliKey` in maps. */
export interface JalaliDate {
  readonly year: number
  readonly month: number
  readonly day: number
}

const FIRST_YEAR = -61
/** In each of these years, the 33-year cycle of leap years starts anew. */
const BREAK_YEARS = [
  9, 38, 199, 426, 686, 756, 818, 1111, 1181, 1210, 1635, 2060, 2097, 2192, 2262, 2324, 2394, 2456, 3178,
]
const JDN_OF_1970 = 2_440_588
const DAYS_IN_FIRST_HALF = 6 * 31

export function isSameJalaliDate(a: JalaliDate | null, b: JalaliDate | null): boolean {
  return a?.year === b?.year && a?.month === b?.month && a?.day === b?.day
}

/** Such as "1403/1/5": a key, never a text to show. */
export function jalaliKey({ year, month, day }: JalaliDate): string {
  return `${year}/${month}/${day}`
}

/** The day on which the moment falls in the device's time zone. */
export function toJalali(moment: Date): JalaliDate {
  return jdnToJalali(gregorianToJdn(moment.getFullYear(), moment.getMonth() + 1, moment.getDate()))
}

/** Local midnight of the day. */
export function fromJalali({ year, month, day }: JalaliDate): Date {
  const { gy, gm, gd } = jdnToGregorian(jalaliToJdn(year, month, day))
  return new Date(gy, gm - 1, gd)
}

/** 0 is Saturday, 6 is Friday. */
export function jalaliDayOfWeek({ year, month, day }: JalaliDate): number {
  return (jalaliToJdn(year, month, day) + 2) % 7
}

export function jalaliDaysInMonth(year: number, month: number): number {
  if (month <= 6) return 31
  return month < 12 || isJalaliLeapYear(year) ? 30 : 29
}

export function isJalaliLeapYear(year: number): boolean {
  return newYearJdn(year + 1) - newYearJdn(year) === 366
}

export function addJalaliDays({ year, month, day }: JalaliDate, days: number): JalaliDate {
  return jdnToJalali(jalaliToJdn(year, month, day) + days)
}

export function jalaliToJdn(year: number, month: number, day: number): number {
  return newYearJdn(year) + (month - 1) * 31 - Math.max(month - 7, 0) + day - 1
}

export function jdnToJalali(jdn: number): JalaliDate {
  let year = jdnToGregorian(jdn).gy - 621
  if (jdn < newYearJdn(year)) year--
  const days = jdn - newYearJdn(year)
  if (days < DAYS_IN_FIRST_HALF) return { year, month: 1 + div(days, 31), day: (days % 31) + 1 }
  const rest = days - DAYS_IN_FIRST_HALF
  return { year, month: 7 + div(rest, 30), day: (rest % 30) + 1 }
}

export function gregorianToJdn(gy: number, gm: number, gd: number): number {
  return Date.UTC(gy, gm - 1, gd) / DAY_MS + JDN_OF_1970
}

export function jdnToGregorian(jdn: number): { gy: number; gm: number; gd: number } {
  const date = new Date((jdn - JDN_OF_1970) * DAY_MS)
  return { gy: date.getUTCFullYear(), gm: date.getUTCMonth() + 1, gd: date.getUTCDate() }
}

/** The first of Farvardin: 20 March, moved by the difference between the two calendars' leap days so far. */
function newYearJdn(year: number): number {
  let jalaliLeaps = -14
  let lastBreak = FIRST_YEAR
  let span = 0
  for (const nextBreak of BREAK_YEARS) {
    span = nextBreak - lastBreak
    if (year < nextBreak) break
    jalaliLeaps += div(span, 33) * 8 + div(span % 33, 4)
    lastBreak = nextBreak
  }
  const sinceBreak = year - lastBreak
  jalaliLeaps += div(sinceBreak, 33) * 8 + div((sinceBreak % 33) + 3, 4)
  if (span % 33 === 4 && span - sinceBreak === 4) jalaliLeaps++

  const gy = year + 621
  const gregorianLeaps = div(gy, 4) - div((div(gy, 100) + 1) * 3, 4) - 150
  return gregorianToJdn(gy, 3, 20 + jalaliLeaps - gregorianLeaps)
}

function div(a: number, b: number) {
  return Math.trunc(a / b)
}
