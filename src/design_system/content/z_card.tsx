import type { AriaAttributes, ReactNode } from 'react'
import { type ZAction, ZPressable } from '../buttons/z_pressable'
import { cx } from '../cx'

export interface ZCardProps extends AriaAttributes {
  children: ReactNode
  /** For a tappable card that holds controls: inside a button, a screen reader reaches none of them. Name it. */
  role?: 'article'
  onTap?: ZAction
  onLongPress?: ZAction
  /** This and the next three are classes, each in place of its default. */
  padding?: string | undefined
  color?: string | undefined
  borderColor?: string | undefined
  radius?: string | undefined
  /** Its place in the layout, and the layout of its children. */
  className?: string | undefined
  testId?: string | undefined
}

/** A card with an action may hold controls of its own. */
export function ZCard({
  padding = 'p-4',
  color = 'bg-card',
  borderColor = 'border-border',
  radius = 'rounded-lg',
  className,
  ...rest
}: ZCardProps) {
  const look = cx('z-card', padding, color, borderColor, radius, className)
  const { role, children, onTap, onLongPress, 'aria-label': name } = rest
  const hasButton = role !== undefined && Boolean(onTap)
  return (
    <ZPressable container optional pressedScale={0.98} className={look} {...rest} {...(hasButton && { tabIndex: -1 })}>
      {/* For keys and screen readers; a finger goes through it. */}
      {hasButton && (
        <ZPressable
          onTap={onTap}
          onLongPress={onLongPress}
          semanticLabel={name}
          className="-outline-offset-2 pointer-events-none absolute inset-0 rounded-[inherit]"
        />
      )}
      {children}
    </ZPressable>
  )
}
