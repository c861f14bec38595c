import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { ZInlineError } from '~/design_system/states/z_inline_error'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { ZSpinner } from '~/design_system/states/z_spinner'
import type { Navigator } from '~/platform/navigation/navigator'
import { useContainer } from '~/platform/providers/react'
import IconChecked from '~icons/ic/round-radio-button-checked'
import IconUnchecked from '~icons/ic/round-radio-button-unchecked'
import type { FilingPrecision } from '../../domain/filing_models'
import { type PrecisionOption, precisionOptions } from '../../domain/filing_precision'
import { filingPrecisionPendingProvider, filingSettingsProvider } from '../state/filing_providers'
import { usePrecision } from './use_precision'

const TITLE = 'دقت فایل‌ها'

export function showPrecisionSheet(nav: Navigator) {
  return showZSheet(nav, close => <PrecisionSheetBody onClose={close} />, {
    title: TITLE,
    subtitle: 'برای همهٔ محله‌های شما فوراً ذخیره می‌شود.',
  })
}

function PrecisionSheetBody({ onClose }: { onClose: () => void }) {
  const container = useContainer()
  const { shown, pending, isBusy, hasFailed, error } = usePrecision()
  if (hasFailed) return <ZInlineError error={error} onRetry={() => container.invalidate(filingSettingsProvider)} />

  async function select(precision: FilingPrecision) {
    if (await container.read(filingPrecisionPendingProvider.notifier).select(precision)) onClose()
  }
  return (
    <ZSkeleton enabled={isBusy} className="mx-5 mb-5">
      <div role="radiogroup" aria-label={TITLE} className="grid grid-cols-1 gap-2">
        {precisionOptions.map(option => (
          <Option
            key={option.precision}
            option={option}
            isSelected={option.precision === shown}
            isPending={option.precision === pending}
            onTap={pending ? null : () => select(option.precision)}
          />
        ))}
      </div>
    </ZSkeleton>
  )
}

interface OptionProps {
  option: PrecisionOption
  isSelected: boolean
  isPending: boolean
  onTap: ZAction
}

function Option({ option, isSelected, isPending, onTap }: OptionProps) {
  const Mark = isSelected ? IconChecked : IconUnchecked
  return (
    <ZPressable
      role="radio"
      aria-checked={isSelected}
      onTap={onTap}
      pressedScale={0.99}
      testId={`precision-option-${option.precision}`}
      className={cx('flex min-h-14 gap-3 rounded-md border p-3', isSelected ? 'border-primary bg-accent' : 'bg-card')}
    >
      <span className="grid size-6 shrink-0 place-items-center">
        {isPending ? <ZSpinner /> : <Mark className={isSelected ? 'text-primary' : 'text-muted-foreground'} />}
      </span>
      <span className="flex min-w-0 flex-col gap-0.5">
        <span className={cx('text-title-small', isSelected && 'text-accent-foreground')}>{option.label}</span>
        <span className="text-body-small">{option.description}</span>
      </span>
    </ZPressable>
  )
}
