import { ZButton } from '~/design_system/buttons/z_button'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { zEntrance } from '~/design_system/motion/z_entrance'
import IconCheck from '~icons/ic/round-check-circle'
import { OrderReference } from '../billing_parts'

export function PaymentSuccessCard({ orderId, onDone }: { orderId: string; onDone: () => void }) {
  const { background, foreground } = ZBadge.colors('success')
  return (
    <div role="alert" {...zEntrance()}>
      <ZCard padding="p-5" borderColor="border-success-700/40 dark:border-success-500/40" className="text-center">
        <span className={cx('mx-auto grid size-18 place-items-center rounded-full', background, foreground)}>
          <IconCheck className="size-10" />
        </span>
        <h2 className="mt-4 text-title-large">رسید شما ثبت شد</h2>
        <p className="mt-2 text-body-medium text-muted-foreground">
          {
            'سفارش شما در انتظار بررسی رسید است. نتیجه تا ۱۵ دقیقه آینده از طریق پیامک اعلام می‌شود. پس از تأیید، پلن یا اعتبار به حساب شما اضافه می‌شود.'
          }
        </p>
        <div className="mt-4 flex flex-col items-center gap-1 rounded-md bg-surface-subtle p-3">
          <p className="text-body-small">شماره سفارش</p>
          <OrderReference id={orderId} className="text-title-small" />
        </div>
        <ZButton label="بازگشت به صورت‌حساب" expand className="mt-5" onPressed={onDone} />
      </ZCard>
    </div>
  )
}
