import type { PlanFeature } from '~/core/plan/billing_models'
import type { MaybeEntitlements } from '~/core/plan/entitlements'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { ZNotice } from '~/design_system/states/z_notice'
import type { Navigator } from '~/platform/navigation/navigator'
import { useNavigator } from '~/platform/navigation/page'
import IconInfo from '~icons/ic/outline-info'
import IconLock from '~icons/ic/outline-lock'
import IconCheck from '~icons/ic/round-check-circle'
import IconCheckOutline from '~icons/ic/round-check-circle-outline'
import { describeFeatureLine } from '../../domain/billing_views'

const MARKS = {
  unknown: { icon: IconCheckOutline, tone: 'neutral' },
  allowed: { icon: IconCheck, tone: 'success' },
  locked: { icon: IconLock, tone: 'warning' },
} as const

/** One line of a plan, marked by whether the agent's own account may use it today. */
export function FeatureRow({ feature, entitlements }: { feature: PlanFeature; entitlements: MaybeEntitlements }) {
  const nav = useNavigator()
  const { access, lockReason, hasDetails } = describeFeatureLine(feature, entitlements)
  const { icon: Mark, tone } = MARKS[access]
  const { title } = feature
  const lastWordAt = title.lastIndexOf(' ') + 1
  return (
    <ZPressable
      optional
      onTap={hasDetails ? () => showFeatureSheet(nav, feature, lockReason) : null}
      pressedScale={0.99}
      semanticLabel={`${title}، جزئیات`}
      testId={`billing-feature-${feature.key ?? title}`}
      className={cx(
        'grid w-full grid-cols-[auto_1fr] content-center gap-2 py-2 text-start text-body-medium',
        hasDetails && 'min-h-12',
      )}
    >
      <Mark className={cx('h-lh w-5', ZBadge.colors(tone).foreground)} />
      <span className="min-w-0">
        {title.slice(0, lastWordAt)}
        <span className="inline-flex items-center gap-2">
          {title.slice(lastWordAt)}
          {hasDetails && <IconInfo className="size-4.5 text-muted-foreground" />}
        </span>
      </span>
    </ZPressable>
  )
}

function showFeatureSheet(nav: Navigator, { title, hint }: PlanFeature, lockReason: string | null) {
  const body = (
    <div className="scroller flex flex-col gap-3 px-5 pb-safe-5">
      {hint && <p className="text-body-medium text-muted-foreground">{hint}</p>}
      {lockReason && <ZNotice tone="warning" isOutlined icon={IconLock} text={lockReason} />}
    </div>
  )
  return showZSheet(nav, () => body, { title })
}
