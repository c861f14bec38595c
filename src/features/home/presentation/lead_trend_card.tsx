import { entitlementsProvider } from '~/core/plan/entitlements'
import { FEATURE_LOCKED_MESSAGE, featureLockMessage } from '~/core/plan/plan_access'
import { toPersianDigits } from '~/core/utils/number'
import { cx } from '~/design_system/cx'
import { useProvider } from '~/platform/providers/react'
import IconChart from '~icons/ic/round-bar-chart'
import type { TimeSeriesPoint } from '../domain/overview_data'
import { HomeSection, SectionLink } from './home_section'

const TITLE = 'روند سرنخ‌های تازه'
const STUB_PX = 6
const MAX_RISE_PX = 48

interface TrendProps {
  points: readonly TimeSeriesPoint[]
  animate: boolean
}

export function LeadTrendCard({ points, animate }: { points: TrendProps['points'] | null; animate: boolean }) {
  const lock = useProvider(entitlementsProvider, ({ value }) => featureLockMessage(value, 'leadsAccess'))
  return (
    <HomeSection
      icon={IconChart}
      title={TITLE}
      subtitle="تعداد سرنخ‌های ثبت‌شده در شش هفتهٔ گذشته"
      trailing={<SectionLink location="/leads" label="همهٔ سرنخ‌ها" />}
    >
      {points ? (
        <TrendChart points={points} animate={animate} />
      ) : (
        <p className="text-muted-foreground">{lock ?? FEATURE_LOCKED_MESSAGE}</p>
      )}
    </HomeSection>
  )
}

function TrendChart({ points, animate }: TrendProps) {
  const max = Math.max(0, ...points.map(point => point.value))
  if (max === 0) return <p className="text-muted-foreground">هنوز سرنخی در این شش هفته ثبت نشده است.</p>
  return (
    <ol aria-label={TITLE} className="flex min-h-26 items-end">
      {points.map(({ week, value }) => (
        <li key={week} className="relative flex min-w-0 flex-1 flex-col items-center gap-1">
          <span className="sr-only">{toPersianDigits(`هفته ${week}: ${value} سرنخ`)}</span>
          <span aria-hidden className={cx('text-label-medium', value > 0 ? 'font-bold' : 'text-muted-foreground')}>
            {toPersianDigits(value)}
          </span>
          <span
            data-testid="trend-bar"
            style={{ height: (value / max) * MAX_RISE_PX + STUB_PX }}
            className={cx(
              'w-4.5 rounded-xs',
              value > 0 ? 'bg-primary' : 'bg-muted',
              animate && 'starting:h-1.5! transition-[height] duration-slow ease-decelerate',
            )}
          />
          <span aria-hidden className="text-body-small">
            {toPersianDigits(week)}
          </span>
        </li>
      ))}
    </ol>
  )
}
