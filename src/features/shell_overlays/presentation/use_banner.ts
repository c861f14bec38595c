import { useEffect } from 'react'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { type SubscriptionBannerSpec, subscriptionBannerSpec } from '~/core/plan/subscription_banner_spec'
import { sharedPreferencesProvider } from '~/core/storage/shared_preferences'
import { useProvider } from '~/platform/providers/react'

const LAST_BANNER = 'zolevane.last_banner'

/** Until the entitlements have come, the banner of the last start keeps its room: else it would push the page down. */
export function useBanner() {
  const preferences = useProvider(sharedPreferencesProvider)
  const { value, error } = useProvider(entitlementsProvider)
  const spec = subscriptionBannerSpec(value)
  const text = value && toText(spec)
  useEffect(() => {
    // On a full disk the next start only has its jump back.
    if (typeof text === 'string') preferences.set(LAST_BANNER, text).catch(() => {})
  }, [preferences, text])

  const isUnseen = value === undefined && error === undefined
  return { spec: isUnseen ? fromText(preferences.get(LAST_BANNER) ?? '') : spec, isUnseen }
}

function toText(spec: SubscriptionBannerSpec | null): string {
  return spec ? [spec.variant, spec.actionLabel, spec.message].join('\n') : ''
}

function fromText(text: string): SubscriptionBannerSpec | null {
  const [variant, actionLabel = '', message = ''] = text.split('\n')
  return variant === 'trialShort' || variant === 'warning' ? { variant, actionLabel, message } : null
}
