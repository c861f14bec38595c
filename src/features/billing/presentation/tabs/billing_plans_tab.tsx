import type { BillingCycle } from '~/core/plan/billing_models'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZSegmented } from '~/design_system/choices/z_segmented'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { useDisplay } from '~/platform/device/display'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconSavings from '~icons/ic/outline-savings'
import IconPremium from '~icons/ic/outline-workspace-premium'
import { billingPlansProvider, billingSubscriptionProvider } from '../../data/billing_api'
import { BillingPlan } from '../../domain/billing_models'
import { planStanding } from '../../domain/billing_views'
import { BillingSection } from '../billing_parts'
import { PlanCard } from './plan_card'

const CYCLES = [
  { value: 'monthly', label: 'ماهانه' },
  { value: 'yearly', label: 'سالانه' },
] as const

const SAMPLE = BillingPlan.fromJson({
  id: 'sample',
  name: 'پلن نمونه',
  subtitle: 'توضیح کوتاه پلن برای نمونه',
  price_monthly: 2_000_000,
  price_yearly: 1_600_000,
  ai_credits: 4000,
  features: ['امکان نخست پلن نمونه', 'امکان دوم پلن نمونه', 'امکان سوم پلن نمونه'].map(title => ({ title })),
})

interface CycleProps {
  cycle: BillingCycle
  onCycleChanged: (cycle: BillingCycle) => void
}

interface BillingPlansTabProps extends CycleProps {
  expandedIds: readonly string[]
  onToggleFeatures: (planId: string) => void
}

export function BillingPlansTab({ cycle, onCycleChanged, expandedIds, onToggleFeatures }: BillingPlansTabProps) {
  const container = useContainer()
  const subscription = useProvider(billingSubscriptionProvider, ({ value }) => value ?? null)
  const entitlements = useProvider(entitlementsProvider)
  const card = (plan: BillingPlan) => (
    <PlanCard
      key={plan.id}
      {...{ plan, cycle }}
      standing={planStanding(plan.id, cycle, subscription)}
      entitlements={entitlements.value}
      isExpanded={expandedIds.includes(plan.id)}
      onToggleFeatures={() => onToggleFeatures(plan.id)}
    />
  )
  return (
    <>
      <BillingCycleSelector {...{ cycle, onCycleChanged }} />
      {entitlements.error !== undefined && (
        <ZRetryNotice
          tone="warning"
          title="وضعیت امکانات دریافت نشد"
          error="نشان باز یا قفل‌بودن امکانات موقتاً دقیق نیست."
          isLoading={entitlements.isLoading}
          onRetry={() => container.invalidate(entitlementsProvider)}
        />
      )}
      <BillingSection provider={billingPlansProvider} errorTitle="دریافت پلن‌ها انجام نشد" placeholder={card(SAMPLE)}>
        {plans =>
          plans.length > 0 ? plans.map(card) : <ZEmptyState icon={IconPremium} title="پلنی برای خرید موجود نیست" />
        }
      </BillingSection>
    </>
  )
}

function BillingCycleSelector({ cycle, onCycleChanged }: CycleProps) {
  const hasChips = useDisplay(({ textScale }) => textScale > 1.5)
  return (
    <div data-testid="billing-cycle" className="mb-1">
      {hasChips ? (
        <div className="flex flex-wrap justify-center gap-2">
          {CYCLES.map(({ value, label }) => (
            <ZChip key={value} label={label} selected={value === cycle} onSelected={() => onCycleChanged(value)} />
          ))}
        </div>
      ) : (
        <ZSegmented<BillingCycle>
          options={CYCLES}
          value={cycle}
          onChanged={onCycleChanged}
          semanticLabel="دورهٔ پرداخت"
        />
      )}
      <p
        className={cx(
          'mt-2 flex items-center justify-center gap-1.5 text-center text-label-medium',
          ZBadge.colors('success').foreground,
        )}
      >
        <IconSavings className="size-4" />
        پرداخت سالانه با نرخ ماهانه‌ی کمتر
      </p>
    </div>
  )
}
