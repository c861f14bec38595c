import type { BillingCycle } from '~/core/plan/billing_models'
import type { MaybeEntitlements } from '~/core/plan/entitlements'
import { visiblePlanFeatures } from '~/core/plan/visible_plan_features'
import { formatPrice, toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { ZAnimatedHeight } from '~/design_system/motion/z_animated_height'
import { useNavigator } from '~/platform/navigation/page'
import IconTokens from '~icons/ic/outline-generating-tokens'
import IconCheck from '~icons/ic/round-check'
import type { BillingPlan } from '../../domain/billing_models'
import { cyclePrice, exactToman } from '../../domain/billing_pricing'
import type { PlanStanding } from '../../domain/billing_views'
import { checkoutLocation } from '../../domain/checkout'
import { BadgedHead, Figure } from '../billing_parts'
import { FeatureRow } from './feature_row'

const MAX_COLLAPSED = 5

interface PlanCardProps {
  plan: BillingPlan
  cycle: BillingCycle
  standing: PlanStanding
  entitlements: MaybeEntitlements
  isExpanded: boolean
  onToggleFeatures: () => void
}

export function PlanCard({ plan, cycle, standing, ...list }: PlanCardProps) {
  const nav = useNavigator()
  const isYearly = cycle === 'yearly'
  const isCurrent = standing !== 'other'
  const badges = (plan.badge || isCurrent) && (
    <>
      {plan.badge && <ZBadge label={plan.badge} tone="brand" />}
      {isCurrent && <ZBadge label="فعلی" tone="success" icon={IconCheck} />}
    </>
  )
  const buy = () => nav.push(checkoutLocation({ kind: 'plan', planId: plan.id, cycle }))
  return (
    <div
      data-testid="billing-plan-ring"
      className={cx('rounded-lg ring-2 transition-shadow', isCurrent ? 'ring-brand-300' : 'ring-transparent')}
    >
      <ZCard testId={`billing-plan-${plan.id}`}>
        <BadgedHead badges={badges}>
          <h2 className="text-title-large">{plan.name}</h2>
          {plan.subtitle && <p className="text-body-small">{plan.subtitle}</p>}
        </BadgedHead>
        <div className="mt-3">
          <Figure value={isYearly ? plan.priceYearly : plan.priceMonthly} unit="تومان/ماه" size="text-headline-small" />
          {isYearly && <p className="text-body-small">صورت‌حساب سالانه: {exactToman(cyclePrice(plan, cycle))}</p>}
        </div>
        <p className="mt-2 flex items-center gap-1.5 text-accent-foreground text-label-large">
          <IconTokens className="size-4.5" />
          {formatPrice(plan.aiCredits)} اعتبار ماهانه
        </p>
        <FeatureList plan={plan} {...list} />
        {standing === 'running' ? (
          <ZButton label="پلن فعلی شما" variant="outline" expand className="mt-3" />
        ) : (
          <ZButton
            label="ادامه و پرداخت"
            aria-label={`ادامه و پرداخت، ${plan.name}`}
            expand
            className="mt-3"
            onPressed={buy}
          />
        )}
      </ZCard>
    </div>
  )
}

function FeatureList({ plan, entitlements, isExpanded, onToggleFeatures }: Omit<PlanCardProps, 'cycle' | 'standing'>) {
  const features = visiblePlanFeatures(plan.features)
  if (features.length === 0) return null
  const shown = isExpanded ? features : features.slice(0, MAX_COLLAPSED)
  return (
    <div className="mt-3 border-t pt-1">
      <ZAnimatedHeight contentKey={shown.length}>
        {shown.map((feature, index) => (
          <FeatureRow key={index} {...{ feature, entitlements }} />
        ))}
      </ZAnimatedHeight>
      {features.length > MAX_COLLAPSED && (
        <ZButton
          label={isExpanded ? 'نمایش کمتر' : `نمایش همهٔ ${toPersianDigits(features.length)} امکان`}
          variant="ghost"
          expand
          aria-expanded={isExpanded}
          onPressed={onToggleFeatures}
        />
      )}
    </div>
  )
}
