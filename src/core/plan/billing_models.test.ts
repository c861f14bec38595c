import { expect, test } from 'vitest'
import { CreditBalance, Subscription } from './billing_models'
import { creditMeterView } from './credit_meter_view'
import { describeCurrentPlan } from './current_plan'
import { visiblePlanFeatures } from './visible_plan_features'

const plans = [{ id: 'x', name: 'N', priceMonthly: 1_500_000, priceYearly: 1_200_000, aiCredits: 300 }]

test.each([
  [
    { plan_id: 'x', status: 'active', billing_cycle: 'yearly', current_period_end: '2026-05-01' },
    {
      planName: 'N',
      status: { label: 'فعال', tone: 'success' },
      cycleLabel: 'پرداخت سالانه',
      price: 1_200_000,
      monthlyCredits: 300,
      dateLabel: 'تمدید بعدی',
      periodEnd: '2026-05-01',
    },
  ],
  [
    { plan_id: 'x', billing_cycle: 'weekly' },
    { cycleLabel: 'پرداخت ماهانه', price: 1_500_000 },
  ],
  [{ plan_id: 'retired' }, { planName: 'retired', price: null, monthlyCredits: null }],
  [
    { plan_id: 'x', status: 'expired' },
    { status: { label: 'لغوشده' }, dateLabel: 'پایان دسترسی' },
  ],
  [
    { plan_id: 'x', source: 'signup_gift', status: 'past_due', billing_cycle: 'yearly' },
    { status: { label: 'در انتظار پرداخت' }, price: null, monthlyCredits: 300, dateLabel: 'پایان هدیه' },
  ],
])('the card of the current plan shows the subscription %j', (reply, view) => {
  expect(describeCurrentPlan(Subscription.fromJson(reply), plans)).toMatchObject(view)
})

test('without a plan id there is no current plan', () => {
  expect(describeCurrentPlan(Subscription.fromJson({ status: 'active' }), plans)).toBeNull()
})

test('a plan’s card promises no SMS', () => {
  const line = (key: string | null, title: string, hint: string | null = null) => ({ key, title, hint })
  const kept = [line(null, 'پشتیبانی'), line('login', 'ورود با پیامک')]
  const dropped = [line('sms_outreach', 'A'), line('newsletter', 'B'), line(null, '۱۰۰ پیامک'), line(null, 'Bulk sms')]
  expect(visiblePlanFeatures([...dropped, line('crm', 'CRM با پیامک', 'hint'), ...kept])).toEqual([
    line('crm', 'CRM سبک با ربات تلگرام و ربات بله'),
    ...kept,
  ])
})

test.each([
  [{ monthly: 300, monthly_used: 181 }, 119, 40],
  [{ monthly: 300, monthly_used: 182 }, 118, 39],
  [{ monthly: 200, monthly_used: 171 }, 29, 15],
  [{ monthly: 300, monthly_used: 400 }, 0, 0],
  [{ monthly_used: 5 }, 0, 0],
])('the meter of %j has %d left, %d percent', (reply, remaining, percent) => {
  expect(creditMeterView(CreditBalance.fromJson(reply))).toMatchObject({ remaining, percent })
})
