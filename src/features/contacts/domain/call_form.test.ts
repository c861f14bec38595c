import { expect, onTestFinished, test, vi } from 'vitest'
import {
  BLANK_CALL_FORM,
  CallForm,
  isBlank,
  localIsoText,
  signature,
  toInput,
  validateCallForm,
  withTransaction,
} from './call_form'
import { amountInWords, formatAmountInput, parseToman } from './call_rules'

test.each([
  ['۰۱۲۵۰۰۰۰', '1,250,000', '۱ میلیون و ۲۵۰ هزار تومان'],
  ['2000000500', '2,000,000,500', '۲ میلیارد و ۵۰۰ تومان'],
  ['1500000000000', '1,500,000,000,000', '۱٬۵۰۰ میلیارد تومان'],
  ['9007199254740992', '9,007,199,254,740,992', ''],
  ['000', '0', ''],
  ['تومان', '', ''],
])('the amount %s is shown as %j, and in words as %j', (typed, shown, words) => {
  expect([formatAmountInput(typed), amountInWords(typed)]).toEqual([shown, words])
})

test('an amount must be whole toman, and not above the limit', () => {
  expect([' ', '0', '۹٬۰۰۰,000,000,000,000'].map(parseToman)).toEqual([null, 0, 9e15])
  expect(() => parseToman('9000000000000001')).toThrow('مبلغ بیش از حد بزرگ است')
  expect(() => parseToman('12.5')).toThrow('مبلغ را با عدد صحیح و به تومان بنویسید')
})

const rental = CallForm.fromJson({
  transcript: ' خلاصه ',
  transaction: 'rent',
  budget: '7',
  deposit: '500000000',
  voice_draft_id: 'v',
})

test('a draft is sent back as it came, and only a form without content is blank', () => {
  expect(rental.deposit).toBe('500,000,000')
  expect(CallForm.toJson(rental)).toMatchObject({
    transcript: ' خلاصه ',
    deposit: '500000000',
    follow_up_at: '',
    voice_draft_id: 'v',
  })
  expect(isBlank(CallForm.fromJson({ transcript: ' \n', transaction: 'swap', voice_draft_id: 'v' }))).toBe(true)
  expect(isBlank({ ...BLANK_CALL_FORM, transaction: 'buy' })).toBe(false)
  expect(isBlank({ ...BLANK_CALL_FORM, rent: '0' })).toBe(false)
})

test.each<[Partial<CallForm>, string | null]>([
  [{ transcript: 'خلاصه\n', deposit: '500000000' }, null],
  [{ transcript: ' ' }, 'نتیجه تماس را بنویسید'],
  [{ movingTimeframe: 'م'.repeat(301) }, 'متن بیش از حد طولانی است'],
  [{ budget: '9'.repeat(20) }, 'مبلغ بیش از حد بزرگ است'],
  [{ nextAction: 'تماس' }, 'اقدام و موعد پیگیری را با هم تعیین کنید'],
  [{ followUpAt: '2099-01-05T10:00:00.000' }, 'اقدام و موعد پیگیری را با هم تعیین کنید'],
  [{ nextAction: 'تماس', followUpAt: '2020-01-05T10:00:00.000' }, 'موعد پیگیری باید در آینده باشد'],
  [{ nextAction: 'تماس', followUpAt: 'فردا' }, 'موعد پیگیری باید در آینده باشد'],
  [{ budget: '8' }, 'ابتدا نتیجه را بررسی و تأیید کنید'],
])('the message for a confirmed form that was then changed to %j: %s', (change, message) => {
  expect(validateCallForm({ ...rental, ...change }, signature(rental))).toBe(message)
})

test('only the amounts of the kind of deal are kept and sent', () => {
  expect(withTransaction(rental, 'lease')).toMatchObject({ budget: '', deposit: '500,000,000' })
  expect(withTransaction(rental, 'sell')).toMatchObject({ budget: '7', deposit: '' })
  expect(toInput(rental, 'id')).toMatchObject({
    transcript: 'خلاصه',
    budget: null,
    deposit: 500_000_000,
    rent: null,
    follow_up_at: null,
  })
})

test.each([
  ['Asia/Tehran', '2030-01-05T06:30:00.000Z'],
  ['America/Los_Angeles', '2030-01-05T18:00:00.000Z'],
])('ten in the morning in %s is kept as local time and sent as %s', (zone, sent) => {
  vi.stubEnv('TZ', zone)
  onTestFinished(() => void vi.unstubAllEnvs())
  const followUpAt = localIsoText(new Date(2030, 0, 5, 10))
  expect(followUpAt).toBe('2030-01-05T10:00:00.000')
  expect(toInput({ ...rental, followUpAt }, 'id').follow_up_at).toBe(sent)
})
