import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'

interface EditorToolButtonProps {
  label: string
  icon: ZIcon
  onTap?: ZAction
  destructive?: boolean | undefined
  testId?: string | undefined
}

export function EditorToolButton({ label, icon: Icon, onTap, destructive = false, testId }: EditorToolButtonProps) {
  const color = destructive ? 'text-destructive' : 'text-foreground'
  return (
    <ZPressable
      onTap={onTap}
      testId={testId}
      className={cx(
        'max-text-scale-130 flex min-h-14 min-w-16 max-w-22 shrink-0 flex-col items-center gap-1 rounded-md px-1 py-2 -outline-offset-2',
        onTap ? color : 'text-muted-foreground/50',
      )}
    >
      <Icon className="size-6" />
      <span className="line-clamp-2 text-center text-current text-label-small">{label}</span>
    </ZPressable>
  )
}
