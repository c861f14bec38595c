import * as json from '../network/json'
import { SubscriptionStatus } from './entitlements'

export const SubscriptionSource = json.oneOf({ paid: 'paid', signupGift: 'signup_gift', unknown: 'unknown' }, 'unknown')
export type SubscriptionSource = json.Type<typeof SubscriptionSource>

export const BillingCycle = json.oneOf(['monthly', 'yearly'], 'monthly')
export type BillingCycle = json.Type<typeof BillingCycle>

export const Subscription = json.model({
  planId: json.text.or(''),
  status: SubscriptionStatus,
  source: SubscriptionSource.orNull,
  billingCycle: BillingCycle.orNull,
  currentPeriodEnd: json.text.orNull,
})
export type Subscription = json.Type<typeof Subscription>

/** A plan of the catalogue, as far as the card of the current plan needs it. */
export interface PlanSummary {
  readonly id: string
  readonly name: string
  /** Toman a month, when paid monthly. */
  readonly priceMonthly: number
  /** Toman a month, when paid yearly. */
  readonly priceYearly: number
  readonly aiCredits: number
}

/** One line of a plan's card. */
export interface PlanFeature {
  readonly key: string | null
  readonly title: string
  readonly hint: string | null
}

export const CreditBalance = json.model({
  /** Granted for the current period. */
  monthly: json.int.or(0),
  monthlyUsed: json.int.or(0),
  /** Bought credits, which outlive the period and the plan. */
  purchased: json.int.or(0),
  resetAt: json.text.orNull,
})
export type CreditBalance = json.Type<typeof CreditBalance>

/** All that was granted and bought, less what was used. It may be below zero. */
export const netCredits = (balance: CreditBalance | null | undefined): number | null =>
  balance ? balance.monthly + balance.purchased - balance.monthlyUsed : null
