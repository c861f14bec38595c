import { entitlementsProvider } from '~/core/plan/entitlements'
import { featureLockMessage } from '~/core/plan/plan_access'
import { ZCard } from '~/design_system/content/z_card'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconCampaign from '~icons/ic/outline-campaign'
import IconLock from '~icons/ic/outline-lock'

const COMING = 'پس از فعال‌شدن سرویس، کمپین‌های جذب سرنخ و گزارش عملکردشان اینجا نمایش داده می‌شوند.'

/** Campaigns are not offered yet: the page says so. */
export function AdsScreen() {
  return <ZPageScaffold title="تبلیغات" fallback="/more" body={<AdsState />} />
}

function AdsState() {
  const container = useContainer()
  const { value, error, isLoading } = useProvider(entitlementsProvider)
  if (isLoading) {
    return (
      <ZSkeleton className="p-4">
        <ZCard className="h-40">{null}</ZCard>
      </ZSkeleton>
    )
  }
  if (error !== undefined)
    return <ZErrorState error={error} onRetry={() => container.invalidate(entitlementsProvider)} />
  const lock = featureLockMessage(value, 'managedAds')
  return (
    <ZEmptyState
      icon={lock === null ? IconCampaign : IconLock}
      title="سرویس کمپین هنوز در دسترس نیست"
      message={lock === null ? COMING : `${lock}\n\n${COMING}`}
    />
  )
}
