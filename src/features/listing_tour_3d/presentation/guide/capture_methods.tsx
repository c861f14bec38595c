import { useState } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZChip } from '~/design_system/choices/z_chip'
import { cx } from '~/design_system/cx'
import { ZPickerField } from '~/design_system/fields/z_picker_field'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { showZOptionSheet } from '~/design_system/overlays/z_option_sheet'
import { ZMotion } from '~/design_system/theme/z_motion'
import { useDisplay } from '~/platform/device/display'
import { useNavigator } from '~/platform/navigation/page'
import IconDown from '~icons/ic/round-keyboard-arrow-down'
import IconUpload from '~icons/ic/round-upload'
import { tourGuideBidi as bidi, type CaptureMethodId, captureMethods } from '../../domain/tour_guide_content'

const TITLE = 'روش عکس‌گرفتن'
const OPTIONS = Object.entries(captureMethods).map(([id, { shortLabel }]) => ({
  value: id as CaptureMethodId,
  label: shortLabel,
}))

export function CaptureMethods() {
  const [method, setMethod] = useState<CaptureMethodId>('camera360')
  return (
    <>
      <MethodPicker method={method} onPicked={setMethod} />
      <ZCrossFade contentKey={method} durationMs={ZMotion.mediumMs}>
        <MethodContent id={method} />
      </ZCrossFade>
    </>
  )
}

function MethodPicker({ method, onPicked }: { method: CaptureMethodId; onPicked: (id: CaptureMethodId) => void }) {
  const nav = useNavigator()
  const fitsChips = useDisplay(({ textScale }) => textScale <= 1.5)
  const testId = 'guide-methods'

  async function pickInSheet() {
    const picked = await showZOptionSheet(nav, { title: TITLE, options: OPTIONS, selected: method })
    if (picked) onPicked(picked)
  }

  if (!fitsChips) {
    const value = captureMethods[method].shortLabel
    return <ZPickerField label={TITLE} value={value} trailing={IconDown} onTap={pickInSheet} testId={testId} />
  }
  return (
    <div data-testid={testId} className="flex flex-wrap gap-2">
      {OPTIONS.map(({ value, label }) => (
        <ZChip
          key={value}
          label={label}
          selected={value === method}
          onSelected={() => onPicked(value)}
          testId={`guide-method-${value}`}
        />
      ))}
    </div>
  )
}

function MethodContent({ id }: { id: CaptureMethodId }) {
  const { title, tagline, isRecommended, lead, steps, afterCapture } = captureMethods[id]
  return (
    <div data-testid={`guide-method-body-${id}`} className="flex flex-col gap-3">
      <div>
        <h3 className="text-title-small">{bidi(title)}</h3>
        <p
          className={cx(
            'mt-1 w-fit rounded-sm px-2 py-0.75 text-label-medium',
            isRecommended ? 'bg-primary text-primary-foreground' : 'bg-muted text-muted-foreground',
          )}
        >
          {bidi(tagline)}
        </p>
      </div>
      <p className="text-muted-foreground">{bidi(lead)}</p>
      <ol className="flex flex-col gap-3">
        {steps.map((step, index) => (
          <li key={step} className="flex gap-2">
            <span
              aria-hidden
              className="grid size-6 shrink-0 place-items-center rounded-full bg-accent text-label-medium text-accent-foreground max-text-scale-130"
            >
              {toPersianDigits(index + 1)}
            </span>
            <span className="min-w-0">{bidi(step)}</span>
          </li>
        ))}
      </ol>
      <div className="flex gap-2 rounded-md bg-surface-subtle p-3">
        <IconUpload className="h-lh text-accent-foreground" />
        <p className="min-w-0">
          <b>{'بعد از عکس‌گرفتن: '}</b>
          {bidi(afterCapture)}
        </p>
      </div>
    </div>
  )
}
