import { useEffect, useState } from 'react'
import { formatKilobytes } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZStepHeader } from '~/design_system/content/z_step_header'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'
import IconAddPhoto from '~icons/ic/outline-add-photo-alternate'
import IconUpload from '~icons/ic/outline-cloud-upload'
import IconImage from '~icons/ic/outline-image'
import IconCheck from '~icons/ic/round-check-circle'
import IconDelete from '~icons/ic/round-delete-outline'
import IconRefresh from '~icons/ic/round-refresh'
import type { CheckoutState } from './checkout_controller'

interface ReceiptCardProps extends Pick<CheckoutState, 'receipt' | 'work'> {
  error: string | null
  onPick: () => void
  onRemove: () => void
}

export function ReceiptCard({ receipt, work, error, onPick, onRemove }: ReceiptCardProps) {
  const pick = work ? null : onPick
  return (
    <ZCard testId="billing-step-3">
      <ZStepHeader step={3} title="ثبت رسید واریز" subtitle="پس از انتقال وجه، رسید را همین‌جا ثبت کنید." size="lg" />
      {receipt ? (
        <ChosenReceipt receipt={receipt} onPick={pick} onRemove={work ? null : onRemove} />
      ) : (
        <div className="mt-3 flex flex-col items-center rounded-lg border border-brand-200 bg-accent/50 p-4 text-center">
          <span className="grid size-12 place-items-center rounded-md bg-card text-accent-foreground">
            <IconUpload className="size-6.5" />
          </span>
          <p className="mt-2 text-title-small">تصویر رسید را انتخاب کنید</p>
          <p className="mt-1 text-body-small">
            عکس رسید (JPG، PNG یا WebP) · حداکثر ۲ مگابایت؛ پیش از ارسال فشرده می‌شود.
          </p>
          <ZButton
            label="انتخاب تصویر رسید"
            variant="outline"
            icon={IconAddPhoto}
            expand
            wrap
            loading={work === 'picking'}
            className="mt-3"
            onPressed={pick}
          />
        </div>
      )}
      {error && (
        <p role="alert" className="mt-2 text-body-small text-destructive">
          {error}
        </p>
      )}
    </ZCard>
  )
}

function ChosenReceipt({ receipt, onPick, onRemove }: { receipt: Blob; onPick: ZAction; onRemove: ZAction }) {
  const success = ZBadge.colors('success').foreground
  return (
    <div className={cx('mt-3 overflow-clip rounded-lg border border-current/40', success)}>
      <ReceiptPreview receipt={receipt} />
      <div className="flex flex-wrap items-center p-1 ps-3">
        <p role="status" className="flex items-center gap-2 py-2 text-foreground text-label-medium">
          <IconCheck className={success} />
          رسید انتخاب شد · {formatKilobytes(receipt.size)}
        </p>
        <LinkAction
          label="تغییر"
          icon={IconRefresh}
          color="text-primary"
          testId="billing-receipt-change"
          onTap={onPick}
        />
        <LinkAction
          label="حذف"
          icon={IconDelete}
          color="text-destructive"
          testId="billing-receipt-remove"
          onTap={onRemove}
        />
      </div>
    </div>
  )
}

function ReceiptPreview({ receipt }: { receipt: Blob }) {
  const [url, setUrl] = useState<string | null>()
  useEffect(() => {
    const made = URL.createObjectURL(receipt)
    setUrl(made)
    return () => URL.revokeObjectURL(made)
  }, [receipt])
  return (
    <div data-testid="billing-receipt-preview" className="flex h-55 items-center justify-center bg-muted">
      {url === null && <IconImage className="size-10 text-muted-foreground" />}
      {url && (
        <img
          src={url}
          alt="پیش‌نمایش رسید واریز انتخاب‌شده"
          decoding="async"
          onError={() => setUrl(null)}
          className="size-full object-contain"
        />
      )}
    </div>
  )
}

function LinkAction({
  label,
  icon: Icon,
  color,
  ...pressable
}: {
  label: string
  icon: ZIcon
  color: string
  onTap: ZAction
  testId: string
}) {
  return (
    <ZPressable
      {...pressable}
      semanticLabel={`${label} رسید`}
      className={cx('flex min-h-12 items-center gap-1.5 px-3 text-label-large', color)}
    >
      <Icon className="size-4.5" />
      {label}
    </ZPressable>
  )
}
