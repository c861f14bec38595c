import { ZRadioRow } from '~/design_system/choices/z_radio_row'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { ZInlineError } from '~/design_system/states/z_inline_error'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import type { Navigator } from '~/platform/navigation/navigator'
import { useContainer } from '~/platform/providers/react'
import type { FilingPrecision } from '../../domain/filing_models'
import { precisionOptions } from '../../domain/filing_precision'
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
          <ZRadioRow
            key={option.precision}
            variant="tile"
            label={option.label}
            subtitle={option.description}
            selected={option.precision === shown}
            testId={`precision-option-${option.precision}`}
            loading={option.precision === pending}
            onTap={pending ? null : () => select(option.precision)}
          />
        ))}
      </div>
    </ZSkeleton>
  )
}
