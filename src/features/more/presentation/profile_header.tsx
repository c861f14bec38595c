import { agentProfileProvider } from '~/core/account/agent_profile'
import { appEnvProvider } from '~/core/config/app_env'
import { mediaOrWebUrl } from '~/core/media/media_preview_url'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { ZAvatar } from '~/design_system/content/z_avatar'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useIsBadgeBelow } from '~/design_system/theme/use_is_cramped'
import { useProvider } from '~/platform/providers/react'

const NAMELESS = 'مشاور زولِوان'
/** Never read: it only gives the skeleton its second line. */
const SKELETON_DETAILS = 'مشاور خرید و فروش ملک'

export function ProfileHeader() {
  const env = useProvider(appEnvProvider)
  const { value, error, isLoading } = useProvider(agentProfileProvider)
  const planName = useProvider(entitlementsProvider, entitlements => entitlements.value?.planName)
  const isBadgeBelow = useIsBadgeBelow()

  const profile = error === undefined ? value : null
  const name = profile?.fullName ?? NAMELESS
  const details =
    isLoading && !profile ? SKELETON_DETAILS : [profile?.headline, profile?.city].filter(Boolean).join(' · ')
  const badge = planName && <ZBadge label={planName} tone="brand" className={isBadgeBelow ? 'mt-1.5' : 'max-w-1/3!'} />

  return (
    <ZSkeleton enabled={isLoading} testId="profile-header">
      <ZCard className="flex items-center gap-3">
        <ZAvatar name={name} imageUrl={mediaOrWebUrl(profile?.avatarUrl, env.apiBaseUrl)} size={52} />
        <div className="min-w-0 flex-1">
          <p className="line-clamp-2 text-title-medium">{name}</p>
          {details && (
            <p className={cx('text-balance text-body-small', isBadgeBelow ? 'line-clamp-6' : 'line-clamp-2')}>
              {details}
            </p>
          )}
          {isBadgeBelow && badge}
        </div>
        {!isBadgeBelow && badge}
      </ZCard>
    </ZSkeleton>
  )
}
