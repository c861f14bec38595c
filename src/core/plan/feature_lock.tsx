import { useProvider } from '~/platform/providers/react'
import { entitlementsProvider, type FeatureKey } from './entitlements'
import { featureLockMessage, writeLockMessage } from './plan_access'
import { PlanLockNotice } from './plan_lock_notice'

/** Why the plan, or else the subscription, keeps the agent from using a feature; null when nothing does. */
export function useFeatureLock(feature: FeatureKey): string | null {
  return useProvider(entitlementsProvider, ({ value }) => featureLockMessage(value, feature) ?? writeLockMessage(value))
}

export function FeatureLockNotice({ feature }: { feature: FeatureKey }) {
  const lock = useFeatureLock(feature)
  return lock && <PlanLockNotice text={lock} actionLabel="مشاهده و ارتقای پلن" />
}
