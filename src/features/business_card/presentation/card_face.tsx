import type { AgentProfile } from '~/core/account/agent_profile'
import { appEnvProvider } from '~/core/config/app_env'
import { mediaPreviewUrl } from '~/core/media/media_preview_url'
import { formatPhone } from '~/core/utils/mobile'
import { ZPlatformLogo } from '~/design_system/brand/z_platform_logo'
import { ZAvatar } from '~/design_system/content/z_avatar'
import { ZCard } from '~/design_system/content/z_card'
import { useProvider } from '~/platform/providers/react'
import IconAgency from '~icons/ic/outline-apartment'
import IconPhone from '~icons/ic/outline-call'

type CardFaceProps = Partial<Pick<AgentProfile, 'fullName' | 'headline' | 'agencyName' | 'phone' | 'avatarUrl'>>

export function CardFace({ fullName, headline, agencyName, phone, avatarUrl }: CardFaceProps) {
  const { apiBaseUrl } = useProvider(appEnvProvider)
  const name = fullName || 'مشاور زولِوان'
  return (
    <ZCard
      padding="p-5"
      color="bg-surface-brand"
      borderColor="border-brand-100 dark:border-brand-900"
      testId="card-face"
    >
      <div className="flex items-center gap-4">
        <ZAvatar name={name} size={72} imageUrl={mediaPreviewUrl(avatarUrl, apiBaseUrl)} className="ring-2 ring-card" />
        <div className="wrap-anywhere min-w-0 flex-1">
          <h2 className="text-title-large">{name}</h2>
          {headline && <p className="text-muted-foreground">{headline}</p>}
        </div>
      </div>
      <div className="mt-4 flex items-end gap-3 border-brand-100 border-t pt-4 dark:border-brand-900">
        <div className="wrap-anywhere flex min-w-0 flex-1 flex-col gap-1.5">
          {agencyName && (
            <p className="flex items-center gap-2">
              <IconAgency className="size-4.5 text-accent-foreground" />
              {agencyName}
            </p>
          )}
          {phone && (
            <p className="flex items-center gap-2">
              <IconPhone className="size-4.5 text-accent-foreground" />
              <span dir="ltr">{formatPhone(phone)}</span>
            </p>
          )}
        </div>
        <ZPlatformLogo platform="zolvane" size={32} />
      </div>
    </ZCard>
  )
}
