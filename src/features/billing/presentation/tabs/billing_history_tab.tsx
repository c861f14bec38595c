import type { StatusMeta } from '~/core/statics/status_meta'
import { tryFormatJalaliDateTime } from '~/core/utils/date_time'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { useProvider } from '~/platform/providers/react'
import IconTokens from '~icons/ic/outline-generating-tokens'
import IconReceipt from '~icons/ic/outline-receipt-long'
import IconPremium from '~icons/ic/outline-workspace-premium'
import IconGift from '~icons/ic/round-card-giftcard'
import { billingPlansProvider, billingTransactionsProvider } from '../../data/billing_api'
import type { BillingTransaction, PaymentStatus } from '../../domain/billing_models'
import { transactionTitle } from '../../domain/billing_views'
import { BadgedHead, BillingSection, Figure, IconTile, OrderReference } from '../billing_parts'

const STATUSES: Record<PaymentStatus, StatusMeta> = {
  paid: { label: 'پرداخت‌شده', tone: 'success' },
  pending: { label: 'در انتظار تأیید', tone: 'warning' },
  failed: { label: 'ناموفق', tone: 'danger' },
  unknown: { label: 'وضعیت نامشخص', tone: 'neutral' },
}

const KINDS = {
  subscription: { label: 'اشتراک', icon: IconPremium },
  creditPack: { label: 'خرید اعتبار', icon: IconTokens },
}

const SAMPLE: BillingTransaction = {
  id: '01SAMPLEORDERREFERENCE',
  title: 'اشتراک ماهانه',
  amount: 2_000_000,
  status: 'paid',
  date: '2026-01-01T00:00:00Z',
  planId: null,
  provider: '',
  kind: 'subscription',
}

export function BillingHistoryTab({ onViewPlans }: { onViewPlans: () => void }) {
  const cards = (orders: BillingTransaction[]) =>
    orders.map((order, index) => <TransactionCard key={index} order={order} />)
  return (
    <BillingSection
      provider={billingTransactionsProvider}
      errorTitle="دریافت تاریخچه انجام نشد"
      placeholder={cards([SAMPLE, SAMPLE, SAMPLE])}
    >
      {orders =>
        orders.length > 0 ? (
          cards(orders)
        ) : (
          <ZEmptyState
            icon={IconReceipt}
            title="هنوز سفارشی ثبت نشده است"
            message="پس از خرید پلن یا اعتبار، سفارش‌هایتان با وضعیت بررسی رسید اینجا دیده می‌شود."
            action={<ZButton label="مشاهده پلن‌ها" variant="outline" onPressed={onViewPlans} />}
          />
        )
      }
    </BillingSection>
  )
}

function TransactionCard({ order }: { order: BillingTransaction }) {
  const title = useProvider(billingPlansProvider, ({ value = [] }) => transactionTitle(order, value))
  const { label, icon } = KINDS[order.kind]
  const date = tryFormatJalaliDateTime(order.date)
  return (
    <ZCard testId={`billing-tx-${order.id}`}>
      <BadgedHead leading={<IconTile icon={icon} />} badges={<ZBadge {...STATUSES[order.status]} />}>
        <h2 className="text-title-small">{title}</h2>
        <p className="mt-0.5 text-body-small">
          {label}
          {date && (
            <>
              {' · '}
              <span className="inline-block">{date}</span>
            </>
          )}
        </p>
      </BadgedHead>
      {order.provider === 'signup_gift' && (
        <ZBadge label="هدیهٔ ثبت‌نام با کد معرفی" tone="brand" icon={IconGift} className="mt-2" />
      )}
      <div className="mt-3 flex flex-col items-start gap-1 rounded-md bg-surface-subtle p-3">
        <Figure value={order.amount} unit="تومان" size="text-title-large" />
        <OrderReference id={order.id} />
      </div>
    </ZCard>
  )
}
