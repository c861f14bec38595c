import IconClose from '~icons/ic/round-close'
import { type ZAction, ZPressable } from '../buttons/z_pressable'
import { ZTapTargetBox } from '../buttons/z_tap_target_box'

interface ZRemovableChipProps {
  label: string
  semanticLabel: string
  onRemove: ZAction
}

/** A choice that one tap takes back. */
export function ZRemovableChip({ label, semanticLabel, onRemove }: ZRemovableChipProps) {
  return (
    <ZPressable onTap={onRemove} semanticLabel={semanticLabel} className="max-w-full shrink-0">
      <ZTapTargetBox>
        <span className="my-1 flex min-h-10 items-center gap-1 rounded-full border border-brand-300 bg-accent py-1 ps-3 pe-2 text-accent-foreground">
          <span className="min-w-0 font-semibold text-label-large">{label}</span>
          <IconClose className="size-4" />
        </span>
      </ZTapTargetBox>
    </ZPressable>
  )
}
