import { ZPlatformLogo } from '~/design_system/brand/z_platform_logo'
import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZTapTargetBox } from '~/design_system/buttons/z_tap_target_box'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'
import IconForum from '~icons/ic/outline-forum'
import IconCheck from '~icons/ic/round-check'
import { type INBOX_PLATFORMS, type InboxPlatform, PLATFORM_LABELS } from '../../domain/leads_models'

type KnownPlatform = (typeof INBOX_PLATFORMS)[number]

const logoOf = (platform: KnownPlatform) => () => <ZPlatformLogo platform={platform} size={14} semanticLabel="" />

const TAG_ICONS: Record<InboxPlatform, ZIcon> = {
  telegram: logoOf('telegram'),
  bale: logoOf('bale'),
  instagram: logoOf('instagram'),
  unknown: IconForum,
}

export function PlatformTags({ platforms }: { platforms: readonly InboxPlatform[] }) {
  return platforms.map((platform, index) => (
    <ZBadge key={index} label={PLATFORM_LABELS[platform]} icon={TAG_ICONS[platform]} />
  ))
}

interface LeadsPlatformChipProps {
  platform: KnownPlatform
  selected: boolean
  onTap: ZAction
  testId: string
}

/** A chip that, unlike `ZChip`, keeps its logo beside the check mark. */
export function LeadsPlatformChip({ platform, selected, ...pressable }: LeadsPlatformChipProps) {
  return (
    <ZPressable {...pressable} aria-pressed={selected} className="shrink-0 disabled:opacity-55">
      <ZTapTargetBox>
        <span
          className={cx(
            'flex items-center gap-1.5 rounded-full border px-3 py-1.75 text-label-large transition-colors',
            selected ? 'border-brand-300 bg-accent text-accent-foreground' : 'bg-card',
          )}
        >
          <ZPlatformLogo platform={platform} size={18} semanticLabel="" />
          {PLATFORM_LABELS[platform]}
          {selected && <IconCheck className="size-4" />}
        </span>
      </ZTapTargetBox>
    </ZPressable>
  )
}
