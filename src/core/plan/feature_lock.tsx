import { useProvider } from '~/platform/providers/react'
import { entitlementsProvider, type FeatureKey } from './entitlements'
import { lockMessage, writeLockMessage } from './plan_access'
import { PlanLockNotice } from './plan_lock_notice'

export function useFeatureLock(feature: FeatureKey): string | null {
  return useProvider(entitlementsProvider, ({ value }) => lockMessage(value, feature))
}

/** Why the subscription keeps the agent from saving; null when it does not. */
export function useWriteLock(): string | null {
  return useProvider(entitlementsProvider, ({ value }) => writeLockMessage(value))
}

export function FeatureLockNotice({ feature }: { feature: FeatureKey }) {
  const lock = useFeatureLock(feature)
  return lock && <PlanLockNotice text={lock} actionLabel="مشاهده و ارتقای پلن" />
}
