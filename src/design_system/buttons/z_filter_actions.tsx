import { ZButton } from './z_button'
import type { ZAction } from './z_pressable'

interface ZFilterActionsProps {
  applyLabel: string
  onApply: ZAction
  onClear: ZAction
}

/** Ends a filter sheet whose choices count only once they are applied. */
export function ZFilterActions({ applyLabel, onApply, onClear }: ZFilterActionsProps) {
  return (
    <div className="flex flex-col gap-1">
      <ZButton label={applyLabel} expand testId="filter-apply" onPressed={onApply} />
      <ZButton label="پاک کردن فیلترها" variant="ghost" expand onPressed={onClear} />
    </div>
  )
}
