import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { ZCrossFade } from '~/design_system/motion/z_cross_fade'
import { ZMotion } from '~/design_system/theme/z_motion'
import IconBack from '~icons/ic/round-chevron-left'
import IconForward from '~icons/ic/round-chevron-right'

interface CalendarPeriodBarProps {
  label: string
  /** Null until the posts have come. */
  countLabel: string | null
  /** "ماه" or "هفته". */
  unit: string
  onShift: (steps: number) => void
}

export function CalendarPeriodBar({ label, countLabel, unit, onShift }: CalendarPeriodBarProps) {
  return (
    <div className="flex items-center gap-2 rounded-lg border bg-card p-2">
      <ZIconButton icon={IconBack} tooltip={`${unit} قبل`} variant="tonal" square onPressed={() => onShift(-1)} />
      <div aria-live="polite" data-testid="calendar-period" className="min-w-0 flex-1 text-center">
        <ZCrossFade contentKey={label} durationMs={ZMotion.mediumMs}>
          <h2 className="text-title-medium">{label}</h2>
          <p className="min-h-lh text-body-small">{countLabel}</p>
        </ZCrossFade>
      </div>
      <ZIconButton icon={IconForward} tooltip={`${unit} بعد`} variant="tonal" square onPressed={() => onShift(1)} />
    </div>
  )
}
