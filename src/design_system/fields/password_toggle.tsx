import IconEye from '~icons/ic/outline-visibility'
import IconEyeOff from '~icons/ic/outline-visibility-off'

interface PasswordToggleProps {
  isHidden: boolean
  enabled: boolean
  onPressed: () => void
}

export function PasswordToggle({ isHidden, enabled, onPressed }: PasswordToggleProps) {
  const Icon = isHidden ? IconEye : IconEyeOff
  const label = isHidden ? 'نمایش رمز' : 'پنهان کردن رمز'
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      disabled={!enabled}
      onClick={onPressed}
      // The field keeps the focus, and the keyboard stays up.
      onMouseDown={event => event.preventDefault()}
      className="grid size-12 place-items-center rounded-full text-muted-foreground -outline-offset-4 enabled:cursor-pointer"
    >
      <Icon aria-hidden className="transition-[scale] duration-fast starting:scale-0" />
    </button>
  )
}
