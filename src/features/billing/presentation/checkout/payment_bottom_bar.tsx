import { ZButton } from '~/design_system/buttons/z_button'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import { ZFormBottomBar } from '~/design_system/page/z_form_page_scaffold'
import { exactToman } from '../../domain/billing_pricing'
import { SpreadLine } from '../billing_parts'

interface PaymentBottomBarProps {
  amount: number | null
  blockReason: string | null
  isBusy: boolean
  onPay: ZAction
}

export function PaymentBottomBar({ amount, blockReason, isBusy, onPay }: PaymentBottomBarProps) {
  return (
    <ZFormBottomBar>
      <div data-testid="billing-bottom-bar" className="max-text-scale-130">
        {amount !== null && (
          <SpreadLine className="mb-1">
            <span className="text-body-small">مبلغ قابل پرداخت</span>
            <span className="text-title-medium">{exactToman(amount)}</span>
          </SpreadLine>
        )}
        <p
          aria-live="polite"
          className={cx('mb-2 text-center text-body-small', blockReason && ZBadge.colors('warning').foreground)}
        >
          {blockReason ?? 'فعال‌سازی پس از بررسی و تأیید رسید انجام می‌شود.'}
        </p>
        <ZButton label="ثبت سفارش و ارسال رسید" size="lg" expand loading={isBusy} onPressed={onPay} />
      </div>
    </ZFormBottomBar>
  )
}
