import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZTapTargetBox } from '~/design_system/buttons/z_tap_target_box'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'
import IconLock from '~icons/ic/outline-lock'
import IconCheck from '~icons/ic/round-check'

interface FilingChoiceChipProps {
  label: string
  selected: boolean
  onTap: ZAction
  icon?: ZIcon | undefined
  locked?: boolean
  testId?: string
}

/** A chip that is taller than `ZChip`. A long label wraps, and the tick replaces the icon. */
export function FilingChoiceChip({ label, selected, onTap, icon, locked = false, testId }: FilingChoiceChipProps) {
  const Mark = selected ? IconCheck : icon
  return (
    <ZPressable
      onTap={locked ? null : onTap}
      aria-pressed={selected}
      testId={testId}
      className="max-w-[min(100%,100vw-32px,var(--container-column)-32px)] shrink-0"
    >
      <ZTapTargetBox>
        <span
          className={cx(
            'my-1 flex min-h-10 items-center rounded-full border px-3 py-1 text-label-large transition-colors',
            selected
              ? 'border-primary bg-accent font-semibold text-accent-foreground'
              : 'bg-card text-muted-foreground',
          )}
        >
          <span className={cx('shrink-0 overflow-clip transition-[width]', Mark ? 'w-5' : 'w-0')}>
            {Mark && <Mark className="size-4" />}
          </span>
          <span className={cx('min-w-0', !selected && !locked && 'text-foreground')}>{label}</span>
          {locked && <IconLock className="ms-1 size-4 text-muted-foreground" />}
        </span>
      </ZTapTargetBox>
    </ZPressable>
  )
}
