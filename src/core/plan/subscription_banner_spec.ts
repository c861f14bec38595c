import type { MaybeEntitlements } from './entitlements'
import { subscriptionShortNotice } from './plan_access'

export type BannerVariant = 'trialShort' | 'warning'

export interface SubscriptionBannerSpec {
  readonly variant: BannerVariant
  readonly message: string
  readonly actionLabel: string
}

export function subscriptionBannerSpec(entitlements: MaybeEntitlements): SubscriptionBannerSpec | null {
  const message = subscriptionShortNotice(entitlements)
  if (!entitlements || message === null) return null
  if (entitlements.trial) return { variant: 'trialShort', message, actionLabel: 'تهیه‌ی پلن' }
  const actionLabel = entitlements.status === 'paused' ? 'از سرگیری اشتراک' : 'مشاهده‌ی پلن‌ها'
  return { variant: 'warning', message, actionLabel }
}
