import { type FeatureKey, featureOf, type MaybeEntitlements } from './entitlements'

export const FEATURE_LOCKED_MESSAGE = 'این امکان در پلن شما نیست.'
const PAUSED_LOCK_MESSAGE =
  'اشتراک شما موقتاً متوقف است، پس تغییری ذخیره نمی‌شود. از صفحه‌ی صورت‌حساب اشتراک را از سر بگیرید.'
const INACTIVE_LOCK_MESSAGE =
  'برای انجام این کار اشتراک فعال لازم است. همه‌ی صفحه‌ها را می‌بینید، ولی تا تهیه‌ی پلن تغییری ذخیره نمی‌شود.'

/** What the server has not spoken of is open here: it still checks every call itself. */
export function featureAllowed(entitlements: MaybeEntitlements, key: FeatureKey): boolean {
  return featureOf(entitlements, key)?.allowed ?? true
}

export function featureLockMessage(entitlements: MaybeEntitlements, key: FeatureKey): string | null {
  const feature = featureOf(entitlements, key)
  return !feature || feature.allowed ? null : (feature.reason ?? FEATURE_LOCKED_MESSAGE)
}

/** While there is one, a screen shows it and refuses to save. */
export function writeLockMessage(entitlements: MaybeEntitlements): string | null {
  if (!entitlements || entitlements.active) return null
  return entitlements.status === 'paused' ? PAUSED_LOCK_MESSAGE : INACTIVE_LOCK_MESSAGE
}
