import { expect, test, vi } from 'vitest'
import { Subscription } from '~/core/plan/billing_models'
import { Entitlements } from '~/core/plan/entitlements'
import { BillingOrder, BillingPlan, CreditPackQuote, CreditPurchase, mergeTransactions } from './billing_models'
import { canPurchase, quoteValidityLabel } from './billing_pricing'
import { describeCredits, describeFeatureLine, planStanding } from './billing_views'
import { blockReason, type Checkout, goodsOf, packCheckout } from './checkout'
import { compressReceiptBytes, MAX_RECEIPT_BYTES } from './receipt'

test('a plan is readable without usable feature lines, but not with a malformed price or without a name', () => {
  const plan = (members: object) => BillingPlan.fromJson({ id: 'p', name: 'پلن', ...members })
  expect(plan({ features: 'none' }).features).toEqual([])
  expect(plan({ features: [7, { title: 'الف' }, null] }).features).toEqual([{ key: null, title: 'الف', hint: null }])
  for (const members of [{ price_monthly: '99' }, { name: null }, { features: [{ title: 3 }] }]) {
    expect(() => plan(members)).toThrow(TypeError)
  }
})

test('the history is sorted by the text of the payment date, or of the creation date if there is none', () => {
  const rows = mergeTransactions(
    [
      { id: 'blank', created_at: '2026-09-01', paid_at: '' },
      { id: 'unpaid', created_at: '2026-03-01', billing_cycle: 'yearly' },
    ].map(BillingOrder.fromJson),
    [CreditPurchase.fromJson({ id: 'pack', credits: 500, created_at: '2026-01-01', paid_at: '2026-04-01' })],
  )
  expect(rows.map(({ id, title }) => [id, title])).toEqual([
    ['pack', '500 اعتبار AI'],
    ['unpaid', 'اشتراک سالانه'],
    ['blank', 'اشتراک ماهانه'],
  ])
})

const NOW = new Date(2026, 5, 1, 14, 4, 59)
const quoteUntil = (end: string | null, price = 300) =>
  CreditPackQuote.fromJson({ valid_until: end, packs: [{ id: 'k', credits: 10, price }] })

test.each([
  ['2026-06-01T14:05:00', true],
  ['2026-06-01T14:04:59', false],
  ['plan 2099', false],
  [null, false],
])('at 2026-06-01T14:04:59, a quote that ends at %s is valid: %s', (end, holds) => {
  expect(canPurchase(quoteUntil(end), NOW)).toBe(holds)
  expect(quoteValidityLabel(quoteUntil(end), NOW)).toMatch(holds ? 'تا ساعت ۱۴:۰۵ معتبر' : 'منقضی')
})

test.each([
  ['2027-01-01', 300, true, null],
  ['2027-01-01', 300, false, 'ابتدا تصویر رسید را انتخاب کنید'],
  ['2027-01-01', 0, true, 'قیمت در دسترس نیست'],
  ['2025-01-01', 300, false, 'اعتبار نرخ منقضی شده؛ نرخ را به‌روزرسانی کنید'],
])('quote until %s, price %i, receipt picked: %s; the pack is blocked by: %s', (end, price, hasReceipt, reason) => {
  const checkout = packCheckout({ kind: 'credit', packId: 'k' }, quoteUntil(end, price), NOW)
  expect(blockReason(checkout as Checkout, hasReceipt)).toBe(reason)
})

test.each([
  ['', null],
  ['kind=plan&plan_id=', null],
  ['kind=credit&plan_id=p', null],
  ['kind=gift&pack_id=k', null],
  ['kind=plan&plan_id=p&cycle=weekly', { kind: 'plan', planId: 'p', cycle: 'monthly' }],
])('the query "%s" names the goods %j', (query, goods) => expect(goodsOf(new URLSearchParams(query))).toEqual(goods))

test.each([
  [4000, 1000, 500, { usable: 3500, isPeriodLow: false, isLow: false }],
  [300, 181, 0, { isPeriodLow: true, isLow: true }],
  [300, 180, 0, { isPeriodLow: false }],
  [4000, 3000, 100, { isPeriodLow: true, isLow: false }],
  [4000, 4200, 0, { usable: 0, isEmpty: true, isLow: false }],
  [0, 0, 300, { usable: 300, ratio: 0, isEmpty: false, isPeriodLow: false }],
])('%i credits a month, %i used and %i bought are described as %j', (monthly, monthlyUsed, purchased, view) => {
  expect(describeCredits({ monthly, monthlyUsed, purchased, resetAt: null })).toMatchObject(view)
})

test.each([
  ['active', 'monthly', 'running'],
  ['frozen', 'monthly', 'running'],
  ['active', 'yearly', 'other'],
  ['past_due', 'monthly', 'lapsed'],
  ['paused', 'monthly', 'lapsed'],
  ['canceled', 'monthly', 'lapsed'],
] as const)("the agent's monthly plan, when %s, counts on the %s card as %s", (status, cycle, standing) => {
  expect(planStanding('p', cycle, Subscription.fromJson({ plan_id: 'p', status }))).toBe(standing)
})

const RIGHTS = Entitlements.fromJson({
  features: { open: { allowed: true, reason: 'کهنه' }, shut: { allowed: false, reason: 'ارتقا دهید' } },
})

test.each([
  [null, null, undefined, 'allowed', false],
  ['open', 'راهنما', undefined, 'unknown', true],
  ['open', null, RIGHTS, 'allowed', false],
  ['shut', null, RIGHTS, 'locked', true],
  ['unlisted', '', RIGHTS, 'locked', false],
])('feature line $0, hint $1, rights $2: $3, has details: $4', (key, hint, entitlements, access, hasDetails) => {
  expect(describeFeatureLine({ key, hint, title: '' }, entitlements)).toMatchObject({ access, hasDetails })
})

test('a receipt is compressed from the original photo until it fits; an empty file does not fit', async () => {
  const picked = new Blob(['photo'])
  const sizes = [MAX_RECEIPT_BYTES + 1, 0, MAX_RECEIPT_BYTES]
  const compress = vi.fn(async (_: Blob) => new Blob([new Uint8Array(sizes.shift() ?? 0)]))
  expect((await compressReceiptBytes(picked, compress)).size).toBe(MAX_RECEIPT_BYTES)
  expect(compress.mock.calls.map(([source]) => source === picked)).toEqual([true, true, true])
  await expect(compressReceiptBytes(picked, compress)).rejects.toThrow('حجم رسید کمتر از ۲ مگابایت نشد')
})
