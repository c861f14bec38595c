import { agentProfileProvider } from '~/core/account/agent_profile'
import { appEnvProvider } from '~/core/config/app_env'
import { mediaOrWebUrl } from '~/core/media/media_preview_url'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { ZAvatar } from '~/design_system/content/z_avatar'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import { cx } from '~/design_system/cx'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useIsLargeText } from '~/design_system/theme/use_is_large_text'
import { useProvider } from '~/platform/providers/react'

const NAMELESS = 'مشاور زولِوان'

export function ProfileHeader() {
  const env = useProvider(appEnvProvider)
  const { value, error, isLoading } = useProvider(agentProfileProvider)
  const planName = useProvider(entitlementsProvider, entitlements => entitlements.value?.planName)
  const isLargeText = useIsLargeText()

  const profile = error === undefined ? value : null
  const name = profile?.fullName ?? NAMELESS
  const details = [profile?.headline, profile?.city].filter(Boolean).join(' · ')
  const badge = planName && (
    <ZShrinkToFit className={isLargeText ? 'mt-1.5' : 'max-w-1/3!'}>
      <ZBadge label={planName} tone="brand" />
    </ZShrinkToFit>
  )

  return (
    <ZSkeleton enabled={isLoading} testId="profile-header">
      <ZCard className="flex items-center gap-3">
        <ZAvatar name={name} imageUrl={mediaOrWebUrl(profile?.avatarUrl, env.apiBaseUrl)} size={52} />
        <div className="min-w-0 flex-1">
          <p className="line-clamp-2 text-title-medium">{name}</p>
          {details && (
            <p className={cx('text-balance text-body-small', isLargeText ? 'line-clamp-6' : 'line-clamp-2')}>
              {details}
            </p>
          )}
          {isLargeText && badge}
        </div>
        {!isLargeText && badge}
      </ZCard>
    </ZSkeleton>
  )
}
