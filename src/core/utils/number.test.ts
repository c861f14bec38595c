import { expect, test } from 'vitest'
import { faNumber, formatPrice, formatToman, normalizeDigits, toPersianDigits } from './number'
import { recordingClock } from './recording_clock'

test('digits are converted to Persian ones and back, and all else stays', () => {
  expect(toPersianDigits('A0123456789-٤')).toBe('A۰۱۲۳۴۵۶۷۸۹-٤')
  expect(toPersianDigits(null)).toBe('')
  expect(normalizeDigits('۰۱۲۳۴۵۶۷۸۹ ٠١٢٣٤٥٦٧٨٩ a7')).toBe('0123456789 0123456789 a7')
})

test('a price keeps ASCII separators and has no invisible marks', () => {
  expect([0, 1_250_000, -1500, 1234.56789].map(formatPrice)).toEqual(['۰', '۱,۲۵۰,۰۰۰', '-۱,۵۰۰', '۱,۲۳۴.۵۶۸'])
})

test.each([
  [1_234_567, 0, '۱٬۲۳۴٬۵۶۷'],
  [-1500, 0, '-۱٬۵۰۰'],
  [-2.5, 0, '-۳'],
  [-0.04, 1, '۰'],
  [85.25, 1, '۸۵٫۳'],
  [100, 1, '۱۰۰'],
  [1000.1234, 3, '۱٬۰۰۰٫۱۲۳'],
])('faNumber of %d with %d fraction digits is %s', (value, digits, text) => {
  expect(faNumber(value, digits)).toBe(text)
})

test.each([
  [1_000_000_000, '۱ میلیارد تومان'],
  [999_950_000, '۱٬۰۰۰ میلیون تومان'],
  [1_250_000, '۱٫۳ میلیون تومان'],
  [850_000, '۸۵۰٬۰۰۰ تومان'],
])('%d toman is "%s"', (amount, text) => {
  expect(formatToman(amount)).toBe(text)
})

test('the recording clock drops fractions and has no hours', () => {
  expect([0, 59_990, 65_000, 3_660_000].map(recordingClock)).toEqual(['۰:۰۰', '۰:۵۹', '۱:۰۵', '۶۱:۰۰'])
})
