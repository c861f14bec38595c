import type { MaybeEntitlements } from '~/core/plan/entitlements'
import { canWrite, FEATURE_LOCKED_MESSAGE, lockMessage } from '~/core/plan/plan_access'

/** Ordering and retrying need it; playing, saving and sharing do not. */
export const videoWritable = (entitlements: MaybeEntitlements): boolean => canWrite(entitlements, 'socialPublish')

/** Why nothing can be ordered; null while it can. */
export function videoLockMessage(entitlements: MaybeEntitlements): string | null {
  if (videoWritable(entitlements)) return null
  return lockMessage(entitlements, 'socialPublish') ?? FEATURE_LOCKED_MESSAGE
}
