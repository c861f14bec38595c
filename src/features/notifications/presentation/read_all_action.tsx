import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { ZSpinner } from '~/design_system/states/z_spinner'
import IconDoneAll from '~icons/ic/round-done-all'

export function ReadAllAction({ busy, onTap }: { busy: boolean; onTap: () => void }) {
  return (
    <ZPressable
      onTap={busy ? null : onTap}
      aria-busy={busy || undefined}
      testId="notifications-read-all"
      className={cx(
        'flex min-h-12 shrink-0 items-center gap-1.5 ps-2 text-label-large',
        busy ? 'text-muted-foreground' : 'text-primary',
      )}
    >
      {busy ? <ZSpinner size={16} color="text-current" /> : <IconDoneAll className="size-4.5" />}
      خواندن همه
    </ZPressable>
  )
}
