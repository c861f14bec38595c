import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { charge, creditCost, refund, reserveSms, returnSms } from './credits'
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

test('a changed price and too few credits are refused, and cost nothing', async () => {
  const { account, server } = demoContainer()
  server.switches.setCredits(9)
  server.switches.raiseCreditCosts(2)
  const order = (shown: number) => () => charge(account, creditCost(account, 8), { expected_credit_cost: shown })
  expect([await refusalOf(order(8)), await refusalOf(order(10))]).toEqual(['price_changed', 'no_credits'])
  expect(subscriptionOf(account).purchased).toBe(9)
})

test('the SMS quota can be used to the last message, and again after a return', async () => {
  const { account } = demoContainer({ as: 'basicPlan' })
  reserveSms(account, 50)
  expect(await refusalOf(() => reserveSms(account, 1))).toBe('sms_quota_exhausted')
  returnSms(account, 1)
  expect(await refusalOf(() => reserveSms(account, 1))).toBeUndefined()
})
