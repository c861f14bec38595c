import type { AriaAttributes } from 'react'
import { cx } from '../cx'
import { type ZAction, ZPressable } from './z_pressable'

export interface ZTextButtonProps extends AriaAttributes {
  label: string
  onPressed?: ZAction
  muted?: boolean | undefined
  className?: string | undefined
  testId?: string | undefined
}

export function ZTextButton({ label, onPressed, muted = false, className, ...pressable }: ZTextButtonProps) {
  return (
    <ZPressable
      onTap={onPressed}
      className={cx('inline-block rounded-xs px-1 py-2 text-center', className)}
      {...pressable}
    >
      <span
        className={cx(
          'block text-title-small transition-[color,font-weight] duration-fade',
          muted || !onPressed ? 'text-muted-foreground' : 'text-primary',
          muted && 'font-normal',
        )}
      >
        {label}
      </span>
    </ZPressable>
  )
}
