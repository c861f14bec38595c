import { expect, test } from 'vitest'
import { ContactMessageRecord, retryContactIds } from './message_models'
import { contactMessageBlocker } from './message_rules'
import { smsUnits } from './sms_units'

test.each([
  ['', 0, 1],
  ['Ç', 160, 1],
  ['a', 161, 2],
  ['a', 306, 2],
  ['a', 307, 3],
  ['€', 80, 1],
  ['€', 81, 2],
  ['ç', 71, 2],
  ['س', 70, 1],
  ['س', 134, 2],
  ['س', 135, 3],
  ['😀', 36, 2],
])('a text of %j × %i costs %i SMS', (character, times, units) => {
  expect(smsUnits(character.repeat(times))).toBe(units)
})

test.each([
  [{ all: true, count: 0 }, null, 'هیچ مخاطبی انتخاب نشده است.'],
  [{ all: false, count: 101 }, null, null],
  [{ all: false, count: 100 }, 200, null],
  [{ all: false, count: 101 }, 500, 'در هر درخواست حداکثر ۱۰۰ مخاطب؛ ۱۰۱ مخاطب انتخاب کرده‌اید.'],
  [{ all: false, count: 10 }, 19, 'سهمیهٔ پیامک کافی نیست: این ارسال ۲۰ پیامک لازم دارد و ۱۹ پیامک مانده است.'],
  [{ all: true, count: 250 }, 0, null],
])('why a text of two SMS to %j is blocked with %s SMS left: %s', (recipients, smsLeft, reason) => {
  expect(contactMessageBlocker(recipients, smsLeft, 2)).toBe(reason)
})

test.each([
  ['rejected', ['2', '1', '2'], ['c', 'a']],
  ['rejected', ['1', '3'], null],
  ['rejected', [], null],
  ['approved', ['1'], null],
])('a %s SMS to the phones %j can be sent again to the contacts %j', (review_status, phones, ids) => {
  const contacts = [
    { phone: '1' },
    { phone: '1', id: 'a' },
    { phone: '1', id: 'b' },
    { phone: '2', id: 'c' },
    { phone: '3' },
  ]
  expect(retryContactIds(ContactMessageRecord.fromJson({ review_status, phones, contacts }))).toEqual(ids)
})
