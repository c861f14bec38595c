import type { BillingCycle } from '~/core/plan/billing_models'
import { formatTime } from '~/core/utils/date_time'
import { tryParseIsoDate } from '~/core/utils/iso_date'
import { formatPrice } from '~/core/utils/number'
import type { BillingPlan, CreditPackQuote } from './billing_models'

/** To the last toman: an amount that is transferred is never rounded to millions. */
export const exactToman = (amount: number): string => `${formatPrice(amount)} تومان`

/** What one payment for the plan costs. */
export function cyclePrice(plan: BillingPlan, cycle: BillingCycle): number {
  return cycle === 'yearly' ? 12 * plan.priceYearly : plan.priceMonthly
}

/** A quote without a readable end never holds. */
export function canPurchase(quote: CreditPackQuote, now: Date): boolean {
  const end = tryParseIsoDate(quote.validUntil)
  return end !== null && end > now
}

/**
 * A quote that has just come, with its end by this phone's clock. A clock that gives it no life, or a longer one than the
 * server did, is wrong: by a quarter of an hour, and no quote would ever hold.
 */
export function quoteOnArrival(quote: CreditPackQuote, now: Date): CreditPackQuote {
  const timeOf = (text: string | null) => tryParseIsoDate(text)?.getTime() ?? Number.NaN
  const lifeMs = timeOf(quote.validUntil) - timeOf(quote.quotedAt)
  const leftMs = timeOf(quote.validUntil) - now.getTime()
  const isClockWrong = lifeMs > 0 && (leftMs <= 0 || leftMs > lifeMs)
  return isClockWrong ? { ...quote, validUntil: new Date(now.getTime() + lifeMs).toISOString() } : quote
}

export function quoteValidityLabel(quote: CreditPackQuote, now: Date): string {
  return quote.validUntil && canPurchase(quote, now)
    ? `مبلغ نمایش‌داده‌شده تا ساعت ${formatTime(quote.validUntil)} معتبر است`
    : 'اعتبار این نرخ منقضی شده؛ برای دریافت مبلغ جدید، نرخ را به‌روزرسانی کنید'
}
