import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZStepHeader } from '~/design_system/content/z_step_header'
import { cx } from '~/design_system/cx'
import { useServerError } from '~/design_system/fields/use_server_error'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { ZMotion } from '~/design_system/theme/z_motion'
import { useContainer, useProvider } from '~/platform/providers/react'
import { useStore } from '~/platform/state/store'
import IconTag from '~icons/ic/outline-local-offer'
import type { CreditPackQuote } from '../../domain/billing_models'
import { exactToman, quoteValidityLabel } from '../../domain/billing_pricing'
import { type Checkout, missingAmountText } from '../../domain/checkout'
import { RenewRateButton, SpreadLine } from '../billing_parts'
import type { CheckoutController } from './checkout_controller'

interface OrderSummaryProps {
  controller: CheckoutController
  checkout: Checkout
  quote: CreditPackQuote | undefined
  now: Date
}

export function OrderSummary({ controller, checkout, quote, now }: OrderSummaryProps) {
  const { goods, fieldErrors } = controller
  const { amount, isExpired } = checkout
  const amountError = useServerError(fieldErrors, 'expected_amount')
  const payable = amount === null ? missingAmountText(checkout) : exactToman(amount)
  return (
    <ZCard testId="billing-step-1">
      <ZStepHeader step={1} title="خلاصه سفارش" size="lg" />
      <p className="mt-3 text-title-large">{checkout.title}</p>
      <p role={quote && 'status'} className={cx('text-body-small', isExpired && ZBadge.colors('warning').foreground)}>
        {goods.kind === 'plan' && (goods.cycle === 'yearly' ? 'دورهٔ سالانه' : 'دورهٔ ماهانه')}
        {quote && quoteValidityLabel(quote, now)}
      </p>
      <hr className="my-2.5" />
      <SpreadLine>
        <span className="text-muted-foreground">مبلغ قابل پرداخت</span>
        <div aria-live="polite" data-testid="billing-payable">
          <ZCrossFade contentKey={payable} durationMs={ZMotion.fastMs}>
            <p
              className={cx(
                'text-headline-small',
                amount === null ? 'text-muted-foreground' : 'text-accent-foreground',
              )}
            >
              {payable}
            </p>
          </ZCrossFade>
        </div>
      </SpreadLine>
      {goods.kind === 'plan' ? <ReferralField controller={controller} /> : <RateButton controller={controller} />}
      {amountError && <p className="mt-2 text-body-small text-destructive">{amountError}</p>}
    </ZCard>
  )
}

function ReferralField({ controller }: { controller: CheckoutController }) {
  const { code, referral, work } = useStore(controller)
  const discount = referral.status === 'quoted' ? referral.quote.discountAmount : 0
  return (
    <div className="mt-4 flex flex-col gap-2">
      <ZTextField
        label="کد معرف (اختیاری)"
        hint="کد معرف خود را وارد کنید"
        value={code}
        onChanged={text => controller.changeCode(text)}
        fieldName="referral_code"
        serverErrors={controller.fieldErrors}
        textInputAction="done"
        enabled={work !== 'submitting'}
      />
      {referral.status === 'quoting' && <p className="text-body-small">در حال بررسی کد معرف…</p>}
      {discount >= 1 && (
        <p className={cx('flex items-center gap-1.5 text-label-large', ZBadge.colors('success').foreground)}>
          <IconTag className="size-4.5" />
          تخفیف کد معرف: {exactToman(discount)}
        </p>
      )}
      {referral.status === 'failed' && (
        <ZRetryNotice
          tone="warning"
          title="محاسبه تخفیف کد معرف انجام نشد"
          error={referral.error}
          onRetry={() => controller.quoteCode()}
        />
      )}
    </div>
  )
}

function RateButton({ controller }: { controller: CheckoutController }) {
  const container = useContainer()
  const isSubmitting = useStore(controller, ({ work }) => work === 'submitting')
  const isLoading = useProvider(controller.prices, prices => prices.isLoading)
  const reload = isSubmitting ? null : () => container.invalidate(controller.prices)
  return (
    <div className="mt-3">
      <RenewRateButton isLoading={isLoading} onPressed={reload} />
    </div>
  )
}
