import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZRetryNotice } from '~/design_system/states/z_retry_notice'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useNavigator } from '~/platform/navigation/page'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconWallet from '~icons/ic/outline-account-balance-wallet'
import IconBuild from '~icons/ic/outline-build-circle'
import IconCloudOff from '~icons/ic/outline-cloud-off'
import IconTokens from '~icons/ic/outline-generating-tokens'
import IconInfo from '~icons/ic/outline-info'
import IconClock from '~icons/ic/round-schedule'
import { billingQuoteProvider } from '../../data/billing_api'
import type { CreditPack } from '../../domain/billing_models'
import { canPurchase, exactToman, quoteValidityLabel } from '../../domain/billing_pricing'
import { checkoutLocation } from '../../domain/checkout'
import { BillingCardHeader, Figure, IconTile, RenewRateButton } from '../billing_parts'
import { useNowUntil } from '../billing_polling'

const SAMPLE: CreditPack = { id: 'sample', credits: 1000, price: 300_000 }

export function BillingCreditsTab() {
  return (
    <>
      <ZCard className="flex flex-col gap-3">
        <BillingCardHeader
          icon={IconBuild}
          title="هزینهٔ هر ابزار"
          subtitle="هزینه هر درخواست هنگام انتخاب ورودی و بر اساس تعرفه فعلی محاسبه می‌شود"
        />
        <p className="text-body-medium text-muted-foreground">
          {
            'برآورد اعتبار هر ابزار را پس از انتخاب رسانه و متن، در فرم همان ابزار ببینید. هزینهٔ قطعی پیش از ثبت درخواست بررسی می‌شود.'
          }
        </p>
        <ZNotice
          tone="warning"
          isOutlined
          icon={IconInfo}
          text="اگر اجرای یک ابزار شکست بخورد، اعتبار مصرف‌شده به حسابتان برمی‌گردد."
        />
      </ZCard>
      <PackOffer />
    </>
  )
}

function PackOffer() {
  const container = useContainer()
  const { value, error, isLoading } = useProvider(billingQuoteProvider)
  const hasFailed = error !== undefined
  const quote = hasFailed ? undefined : value
  const now = useNowUntil(quote?.validUntil)
  const isExpired = quote && !canPurchase(quote, now)
  const reload = () => container.invalidate(billingQuoteProvider)
  return (
    <ZCard className="flex flex-col gap-3">
      <BillingCardHeader icon={IconWallet} title="خرید اعتبار اضافه" />
      <ZNotice
        tone={isExpired ? 'warning' : 'brand'}
        isOutlined
        icon={IconClock}
        title="قیمت لحظه‌ای اعتبار"
        text="قیمت‌ها با تغییر نرخ ارز عوض می‌شوند و این تغییر خارج از کنترل ماست. پیش از خرید، مبلغ قطعی و بازه‌ی اعتبار آن نمایش داده می‌شود."
        action={!hasFailed && <RenewRateButton isLoading={isLoading} onPressed={reload} />}
      >
        {quote && (
          <p role="status" className="mt-0.5 font-medium">
            {quoteValidityLabel(quote, now)}
          </p>
        )}
      </ZNotice>
      {hasFailed ? (
        <ZRetryNotice
          tone="warning"
          icon={IconCloudOff}
          title="دریافت نرخ لحظه‌ای ممکن نشد"
          error="ارتباط با سرویس‌دهنده برقرار نشد. برای دریافت قیمت و ادامه خرید، دوباره تلاش کنید."
          isLoading={isLoading}
          onRetry={reload}
        />
      ) : (
        !isExpired && <Packs packs={quote?.packs} isLoading={isLoading} />
      )}
      <p className="text-body-small">مانده‌ی اعتبار ماهانه هنگام خرید دوره‌ی بعد به اعتبار خریداری‌شده منتقل می‌شود.</p>
    </ZCard>
  )
}

function Packs({ packs, isLoading }: { packs: readonly CreditPack[] | undefined; isLoading: boolean }) {
  const nav = useNavigator()
  if (!packs) {
    return (
      <ZSkeleton className="flex flex-col gap-3">
        <CreditPackCard pack={SAMPLE} onBuy={null} />
        <CreditPackCard pack={SAMPLE} onBuy={null} />
      </ZSkeleton>
    )
  }
  if (packs.length === 0) return <ZEmptyState icon={IconTokens} title="بسته‌ای موجود نیست" />
  return packs.map((pack, index) => {
    const buy = () => nav.push(checkoutLocation({ kind: 'credit', packId: pack.id }))
    return <CreditPackCard key={index} pack={pack} onBuy={isLoading || pack.price < 1 ? null : buy} />
  })
}

function CreditPackCard({ pack, onBuy }: { pack: CreditPack; onBuy: ZAction }) {
  return (
    <ZCard className="flex flex-wrap items-center gap-x-3 gap-y-2" testId={`billing-pack-${pack.id}`}>
      <IconTile icon={IconTokens} isLarge />
      <div className="min-w-0 flex-[999_1_6rem]">
        <Figure value={pack.credits} unit="اعتبار" size="text-title-large" />
        <p className="text-body-small">
          هزینه خرید: <span className="inline-block">{exactToman(pack.price)}</span>
        </p>
      </div>
      <ZButton
        label="خرید"
        aria-label={`خرید ${toPersianDigits(pack.credits)} اعتبار`}
        className="grow"
        onPressed={onBuy}
      />
    </ZCard>
  )
}
