import IconClose from '~icons/ic/round-close'
import { type ZAction, ZPressable } from '../buttons/z_pressable'
import { cx } from '../cx'
import type { ZIcon } from '../z_icon'

export interface ZPickerFieldProps {
  label: string
  value: string | null | undefined
  placeholder?: string | undefined
  leading?: ZIcon | undefined
  trailing?: ZIcon | undefined
  /** Opens the picker. Without it the field is disabled. */
  onTap?: ZAction
  onClear?: ZAction
  className?: string | undefined
  testId?: string | undefined
}

/** A field whose value is chosen in a picker of the caller's, not typed. */
export function ZPickerField(props: ZPickerFieldProps) {
  const { label, value, placeholder = 'انتخاب کنید', leading: Leading, trailing: Trailing, onTap, onClear } = props
  const text = value || placeholder
  return (
    <div className={cx('flex min-w-0 flex-col gap-1.5', props.className)}>
      <span aria-hidden className="text-label-large">
        {label}
      </span>
      <ZPressable
        container
        onTap={onTap}
        haptic="light"
        semanticLabel={`${label}: ${text}`}
        testId={props.testId}
        className={cx(
          'flex min-h-12 items-center rounded-md border border-input px-4 text-muted-foreground',
          onTap ? 'bg-card' : 'bg-muted',
        )}
      >
        {Leading && <Leading className="me-3" />}
        <span className={cx('min-w-0 flex-1 py-2 text-body-medium', value && 'text-foreground')}>{text}</span>
        {value && onTap && onClear && (
          <ZPressable
            onTap={onClear}
            semanticLabel={`پاک کردن ${label}`}
            className="-mx-1.5 grid h-11 w-9.5 shrink-0 place-items-center rounded-full"
          >
            <IconClose className="size-4.5" />
          </ZPressable>
        )}
        {Trailing && <Trailing className="size-5.5" />}
      </ZPressable>
    </div>
  )
}
