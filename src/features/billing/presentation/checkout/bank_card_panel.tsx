import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import { ZStepHeader } from '~/design_system/content/z_step_header'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { ZMotion } from '~/design_system/theme/z_motion'
import IconCard from '~icons/ic/outline-credit-card'
import IconCheck from '~icons/ic/round-check'
import IconCopy from '~icons/ic/round-content-copy'
import type { BankTransferTarget } from '../../data/bank_transfer_target'
import type { CopyKey } from './checkout_controller'

const CAPTION = 'text-body-small text-gray-0/72'
const DIVIDER = 'my-2.5 border-gray-0/20'

const COPY_LABELS = {
  card: { label: 'کپی کارت', spoken: 'کپی شماره کارت' },
  iban: { label: 'کپی شبا', spoken: 'کپی شماره شبا' },
}

interface CopyProps {
  copied: CopyKey | null
  onCopy: (key: CopyKey, value: string) => void
}

/** The card's gradient is the same in both themes, so its text is white in both. */
export function BankCardPanel({ target, ...copying }: CopyProps & { target: BankTransferTarget }) {
  const { cardNumber, iban, holderName } = target
  return (
    <div data-testid="billing-step-2">
      <ZStepHeader step={2} title="واریز کارت‌به‌کارت" subtitle="مبلغ بالا را به کارت زیر واریز کنید." size="lg" />
      <div className="relative mt-3 overflow-clip rounded-xl bg-linear-to-br from-brand-800 via-brand-700 to-brand-500 p-5 text-gray-0 rtl:bg-linear-to-bl">
        <span className="absolute -end-10 -top-12 size-35 rounded-full border-22 border-gray-0/10" />
        <p className="mb-5 flex items-center gap-2 text-title-small">
          <IconCard className="size-5.5" />
          کارت بانکی زولِوان
        </p>
        <p className={CAPTION}>شماره کارت</p>
        <ZShrinkToFit className="mt-1 font-mono text-headline-small tracking-[1px]">
          <span dir="ltr">{cardNumber.match(/\d{4}/g)?.join(' ')}</span>
        </ZShrinkToFit>
        <CopyChip name="card" value={cardNumber} {...copying} />
        <hr className={DIVIDER} />
        <p className={CAPTION}>بانک ملی · به نام</p>
        <p className="text-title-small">{holderName}</p>
        <hr className={DIVIDER} />
        <p className={CAPTION}>شماره شبا</p>
        <ZShrinkToFit className="mt-1 font-mono text-title-medium">
          <span dir="ltr">{iban}</span>
        </ZShrinkToFit>
        <CopyChip name="iban" value={iban} {...copying} />
      </div>
    </div>
  )
}

function CopyChip({ name, value, copied, onCopy }: CopyProps & { name: CopyKey; value: string }) {
  const { label, spoken } = COPY_LABELS[name]
  const isCopied = copied === name
  const Icon = isCopied ? IconCheck : IconCopy
  const shown = isCopied ? 'کپی شد' : label
  return (
    <ZPressable
      onTap={() => onCopy(name, value)}
      semanticLabel={isCopied ? shown : spoken}
      testId={`billing-copy-${name}`}
      className="mt-2 flex min-h-12 items-center gap-1.5 rounded-md bg-gray-0/16 px-3 text-label-large"
    >
      <ZCrossFade contentKey={shown} durationMs={ZMotion.fastMs} className="shrink-0">
        <Icon className="size-4.5" />
      </ZCrossFade>
      {shown}
    </ZPressable>
  )
}
