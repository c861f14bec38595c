import type { CreditBalance } from '~/core/plan/billing_models'
import { creditMeterBalanceProvider } from '~/core/plan/credit_balance_provider'
import { ROLLOVER_NOTE } from '~/core/plan/credit_meter_view'
import { formatJalaliLong } from '~/core/utils/date_time'
import { tryParseIsoDate } from '~/core/utils/iso_date'
import { formatPrice } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZProgressBar } from '~/design_system/states/z_progress_bar'
import IconTokens from '~icons/ic/outline-generating-tokens'
import IconError from '~icons/ic/round-error-outline'
import IconWarning from '~icons/ic/round-warning-amber'
import { describeCredits } from '../../domain/billing_views'
import { BillingCardHeader, BillingSection, SpreadLine } from '../billing_parts'

const SAMPLE: CreditBalance = { monthly: 4000, monthlyUsed: 1000, purchased: 500, resetAt: '2026-01-01T00:00:00Z' }

export function CreditMeterSection({ onBuyCredits }: { onBuyCredits: () => void }) {
  const card = (balance: CreditBalance) => <CreditMeterCard {...{ balance, onBuyCredits }} />
  return (
    <BillingSection
      provider={creditMeterBalanceProvider}
      errorTitle="دریافت موجودی اعتبار انجام نشد"
      isCompact
      placeholder={card(SAMPLE)}
    >
      {card}
    </BillingSection>
  )
}

function CreditMeterCard({ balance, onBuyCredits }: { balance: CreditBalance; onBuyCredits: () => void }) {
  const { monthly, purchased } = balance
  const { remaining, usable, ratio, isEmpty, isPeriodLow, isLow } = describeCredits(balance)
  const resetAt = tryParseIsoDate(balance.resetAt)
  const share = `${formatPrice(remaining)} از ${formatPrice(monthly)}`
  return (
    <ZCard className="flex flex-col gap-3" testId="billing-credit-meter">
      <BillingCardHeader
        icon={IconTokens}
        title="اعتبار هوش مصنوعی"
        badge={isLow && <ZBadge label="کم‌اعتبار" tone="warning" icon={IconWarning} />}
      />
      <p className="text-body-medium text-muted-foreground">
        <span className="text-foreground text-headline-medium">{formatPrice(usable)}</span> اعتبار قابل مصرف
      </p>
      {monthly > 0 && (
        <div>
          <ValueLine label="اعتبار این دوره" value={share} />
          <ZProgressBar
            value={ratio}
            height={8}
            color={cx(
              'duration-slow ease-emphasized',
              isPeriodLow ? `bg-current ${ZBadge.colors('warning').foreground}` : 'bg-primary',
            )}
            semanticLabel="اعتبار ماهانه باقی‌مانده"
            semanticValue={share}
            className="mt-2"
            testId="billing-meter-bar"
          />
        </div>
      )}
      {purchased > 0 && <ValueLine label="اعتبار ماندگار" value={formatPrice(purchased)} />}
      <div className="text-body-small">
        <p>{purchased < 1 ? ROLLOVER_NOTE : 'اعتبار ماندگار با تمام‌شدن پلن از بین نمی‌رود.'}</p>
        {resetAt && <p className="mt-1">شارژ بعدی: {formatJalaliLong(resetAt)}</p>}
      </div>
      {isEmpty && (
        <ZNotice
          tone="warning"
          isOutlined
          icon={IconError}
          title="اعتبار شما تمام شده است"
          text="برای ادامهٔ کار با ابزارهای هوش مصنوعی، اعتبار بخرید."
          action={<ZButton label="خرید اعتبار" size="sm" onPressed={onBuyCredits} />}
        />
      )}
    </ZCard>
  )
}

function ValueLine({ label, value }: { label: string; value: string }) {
  return (
    <SpreadLine>
      <span className="text-body-small">{label}</span>
      <span className="text-label-large">{value}</span>
    </SpreadLine>
  )
}
