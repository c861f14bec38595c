import type { StatusMeta } from '../statics/status_meta'
import type { PlanSummary, Subscription } from './billing_models'

export interface CurrentPlanView {
  readonly planName: string
  readonly status: StatusMeta
  readonly cycleLabel: string
  readonly price: number | null
  readonly monthlyCredits: number | null
  /** The label of `periodEnd`. */
  readonly dateLabel: string
  readonly periodEnd: string | null
}

const STATUS_ROWS = {
  active: { label: 'فعال', tone: 'success', dateLabel: 'تمدید بعدی' },
  pastDue: { label: 'در انتظار پرداخت', tone: 'warning', dateLabel: 'مهلت پرداخت تا' },
  paused: { label: 'متوقف‌شده', tone: 'neutral', dateLabel: 'توقف تا' },
  canceled: { label: 'لغوشده', tone: 'danger', dateLabel: 'پایان دسترسی' },
} as const

export function describeCurrentPlan(
  subscription: Subscription | null,
  plans: readonly PlanSummary[],
): CurrentPlanView | null {
  if (!subscription?.planId) return null
  const plan = plans.find(({ id }) => id === subscription.planId)
  const { dateLabel, ...status } = STATUS_ROWS[subscription.status === 'unknown' ? 'canceled' : subscription.status]
  const isYearly = subscription.billingCycle === 'yearly'
  const view = {
    planName: plan?.name ?? subscription.planId,
    status,
    cycleLabel: isYearly ? 'پرداخت سالانه' : 'پرداخت ماهانه',
    price: (isYearly ? plan?.priceYearly : plan?.priceMonthly) ?? null,
    monthlyCredits: plan?.aiCredits ?? null,
    dateLabel,
    periodEnd: subscription.currentPeriodEnd,
  }
  if (subscription.source !== 'signupGift') return view
  return { ...view, cycleLabel: 'هدیهٔ یک‌ماهه با کد معرفی', price: null, dateLabel: 'پایان هدیه' }
}
