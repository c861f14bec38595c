import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'
import IconErrorOutline from '~icons/ic/round-error-outline'
import IconHelp from '~icons/ic/round-help-outline'
import IconVerified from '~icons/ic/round-verified'
import IconShield from '~icons/ic/round-verified-user'
import { transactionLabel } from '../../domain/filing_card'
import type { FilingAd } from '../../domain/filing_models'
import { precisionBadge } from '../../domain/filing_precision'

const PILL = 'flex items-center gap-1 whitespace-nowrap rounded-full px-2.5 py-1.25 text-label-medium'

export function OverlayPill({ label, icon: Icon }: { label: string; icon: ZIcon }) {
  return (
    <span className={cx(PILL, 'bg-surface-strong/78 text-gray-0')}>
      <Icon className="size-3.5" />
      {label}
    </span>
  )
}

/** A coloured pill on a photo. The card's colour lies beneath, because the dark theme's tones are translucent. */
function TonedPill({ label, tone, icon: Icon }: { label: string; tone: 'success' | 'warning'; icon?: ZIcon }) {
  const { background, foreground } = ZBadge.colors(tone)
  return (
    <span className="block rounded-full bg-card">
      <span className={cx(PILL, background, foreground, !Icon && 'font-bold')}>
        {Icon && <Icon className="size-3.5" />}
        {label}
      </span>
    </span>
  )
}

export function TransactionPill({ transactionType }: { transactionType: string }) {
  return (
    <TonedPill label={transactionLabel(transactionType)} tone={transactionType === 'sale' ? 'success' : 'warning'} />
  )
}

export function TrustPill({ ad }: { ad: FilingAd }) {
  if (ad.personalGuarantee) return <OverlayPill label="تضمین زولِوان" icon={IconShield} />
  const badge = precisionBadge(ad)
  if (!badge) return null
  if (badge.tone === 'unverified') return <OverlayPill label={badge.label} icon={IconErrorOutline} />
  if (badge.tone === 'verified') return <TonedPill label={badge.label} tone="success" icon={IconVerified} />
  return <TonedPill label={badge.label} tone="warning" icon={IconHelp} />
}
