import type { AriaAttributes } from 'react'
import { type ZAction, ZPressable } from '../buttons/z_pressable'
import { ZTapTargetBox } from '../buttons/z_tap_target_box'
import { cx } from '../cx'

export interface ZSwitchProps extends AriaAttributes {
  value: boolean
  onChanged?: ZAction<[value: boolean]>
  /** Needed unless a `<label>` surrounds the switch. */
  semanticLabel?: string | undefined
  className?: string | undefined
  testId?: string | undefined
}

export function ZSwitch({ value, onChanged, className, ...pressable }: ZSwitchProps) {
  return (
    <ZPressable
      role="switch"
      aria-checked={value}
      onTap={onChanged && (() => onChanged(!value))}
      pressedScale={1}
      className={cx('inline-block w-13 shrink-0 align-top disabled:opacity-50', className)}
      {...pressable}
    >
      <ZTapTargetBox>
        <span className={cx('h-8 rounded-full p-1 transition-colors', value ? 'bg-primary' : 'bg-gray-300')}>
          <span
            className={cx(
              'block size-6 rounded-full transition',
              value ? 'translate-x-5 bg-primary-foreground rtl:-translate-x-5' : 'scale-85 bg-gray-0 shadow-thumb',
            )}
          />
        </span>
      </ZTapTargetBox>
    </ZPressable>
  )
}
