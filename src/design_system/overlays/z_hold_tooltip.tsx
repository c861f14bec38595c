import { type ReactNode, useRef } from 'react'
import { showTooltip } from '../buttons/show_tooltip'
import { type ZAction, ZPressable } from '../buttons/z_pressable'

/** Only for the eye is the text cut: to a screen reader and the keyboard it is no control. */
const PLAIN_TEXT = { container: true, role: undefined, tabIndex: undefined }

interface ZHoldTooltipProps {
  text: string
  /** That of the card around it, whose long press it takes over. */
  onTap: ZAction
  className?: string | undefined
  children: ReactNode
}

/** Shows the whole of a cut text when it is pressed and held. */
export function ZHoldTooltip({ text, onTap, className, children }: ZHoldTooltipProps) {
  const anchor = useRef<HTMLButtonElement & HTMLDivElement>(null)
  return (
    <ZPressable
      ref={anchor}
      onTap={onTap}
      onLongPress={() => anchor.current && showTooltip(text, anchor.current)}
      pressedScale={1}
      {...PLAIN_TEXT}
      className={className}
    >
      {children}
    </ZPressable>
  )
}
