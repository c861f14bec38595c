import { expect, test } from 'vitest'
import { creditMeterBalanceProvider } from '~/core/plan/credit_balance_provider'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { jpegOfSize } from '~/features/billing/billing_testing'
import { billingApiProvider } from '~/features/billing/data/billing_api'
import { demoContainer } from '~/testing/demo_container'
import { charge, creditCost, refund, reserveSms, returnSms } from './credits'
import { startPlan } from './routes/plan'
import { subscriptionOf } from './seeds/plan'

async function refusalOf(action: () => unknown) {
  try {
    action()
  } catch (error) {
    return (await (error as { res: Response }).res.json()).error.code
  }
}

test("a charge takes the month's credits before the bought ones, and a refund gives both back once", () => {
  const { account } = demoContainer()
  const subscription = Object.assign(subscriptionOf(account), { monthlyUsed: 2395, purchased: 10 })
  const paid = charge(account, 8, { expected_credit_cost: 8 })
  expect(subscription).toMatchObject({ monthlyUsed: 2400, purchased: 7 })
  refund(account, paid)
  refund(account, paid)
  expect(subscription).toMatchObject({ monthlyUsed: 2395, purchased: 10 })
})

test('an order with an outdated price or with too few credits is refused, and costs nothing', async () => {
  const { account, server } = demoContainer()
  server.switches.setCredits(9)
  server.switches.raiseCreditCosts(2)
  const order = (shown: number) => () => charge(account, creditCost(account, 8), { expected_credit_cost: shown })
  expect([await refusalOf(order(8)), await refusalOf(order(10))]).toEqual(['price_changed', 'no_credits'])
  expect(subscriptionOf(account).purchased).toBe(9)
})

test('a yearly plan gives new credits each month, and a lower plan bought meanwhile begins after it', async () => {
  const { account, container, server } = demoContainer()
  const plan = async () => (await container.refresh(entitlementsProvider))?.planId
  const balance = () => container.refresh(creditMeterBalanceProvider)
  const pass = (days: number) => server.switches.advanceClock(days * 86_400_000)
  startPlan(account, { planId: 'summit', billingCycle: 'yearly' }, server.demo.now())
  const goods = { kind: 'plan', planId: 'steady', cycle: 'monthly' } as const
  const order = { goods, expectedAmount: 1_290_000, receipt: jpegOfSize(9), referralCode: '' }
  await container.read(billingApiProvider).purchase(order)
  server.switches.reviewOrders('paid')
  Object.assign(subscriptionOf(account), { monthlyUsed: 2000, purchased: 0 })
  pass(31)
  expect(await balance()).toMatchObject({ monthly: 2400, monthlyUsed: 0, purchased: 400 })
  pass(330)
  expect([await plan(), subscriptionOf(account).purchased]).toEqual(['summit', 400 + 10 * 2400])
  pass(5)
  expect([await plan(), (await balance()).monthly]).toEqual(['steady', 300])
})

test('the SMS quota can be used up to the last message, and a returned message can be used again', async () => {
  const { account } = demoContainer({ as: 'basicPlan' })
  reserveSms(account, 50)
  expect(await refusalOf(() => reserveSms(account, 1))).toBe('sms_quota_exhausted')
  returnSms(account, 1)
  expect(await refusalOf(() => reserveSms(account, 1))).toBeUndefined()
})
