import { expect, test } from 'vitest'
import { matchesAcrossBlanks, matchesSearch } from './search'

test.each([
  ['سعادت\u200cآباد', 'سعادت آباد', true],
  ['شهرک سعادت\u200cآباد', 'دت آب', true],
  ['شهرک سعادت\u200cآباد', 'سَعادت', true],
  ['صورت\u200cحساب', 'صورت حساب', true],
  ['صورت\u200cحساب', 'صورتحساب', true],
  ['صورت حساب', 'صورت\u200cحساب', true],
  ['پونک', 'پون\u0643', true],
  ['ویدیو', 'و\u064aد\u064aو', true],
  ['آذربایجان شرقی', 'اذربایجان', true],
  ['مصلی', 'مصل\u0649', true],
  ['خانهٔ ویلایی', 'خان\u06c0 و', true],
  ['رضایی', 'رضائی', true],
  ['ونک', '\u200fو\ufee7\u0640\u0640ک', true],
  ['کد 1204', '۱٢0', true],
  ['QR', 'qr', true],
  ['ونک', ' ', true],
  ['گیشا', 'کیشا', false],
  ['کد 1204', '۱۲۵', false],
  ['مشکل در پنل و پیگیری', 'لو', false],
])('"%s" is found by "%s": %s', (text, query, isFound) => {
  expect(matchesSearch(text, query)).toBe(isFound)
})

test('across blanks, a query runs from one word into the next', () => {
  expect(matchesAcrossBlanks('نمای کلی شروع', 'کلیش')).toBe(true)
  expect(matchesAcrossBlanks('تهرانپارس', 'تهران پارس')).toBe(true)
})
