import { type ReactNode, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { type ZAction, ZPressable } from '../buttons/z_pressable'

const SHOWN_MS = 6000
const GAP_PX = 8
/** Only for the eye is the text cut: to a screen reader and the keyboard it is no control. */
const PLAIN_TEXT = { container: true, role: undefined, tabIndex: undefined }

interface ZHoldTooltipProps {
  text: string
  /** That of the card around it, whose long press it takes over. */
  onTap: ZAction
  className?: string | undefined
  children: ReactNode
}

/** Shows the whole of a cut text when it is pressed and held, until the next touch, key or scroll. */
export function ZHoldTooltip({ text, onTap, className, children }: ZHoldTooltipProps) {
  const anchor = useRef<HTMLButtonElement & HTMLDivElement>(null)
  const [beside, setBeside] = useState<DOMRect | undefined>()

  useEffect(() => {
    if (!beside) return
    const hide = () => setBeside(undefined)
    const listeners = new AbortController()
    const timer = setTimeout(hide, SHOWN_MS)
    for (const type of ['pointerdown', 'keydown', 'scroll', 'popstate']) {
      addEventListener(type, hide, { capture: true, signal: listeners.signal })
    }
    return () => {
      clearTimeout(timer)
      listeners.abort()
    }
  }, [beside])

  return (
    <>
      <ZPressable
        ref={anchor}
        onTap={onTap}
        onLongPress={() => setBeside(anchor.current?.getBoundingClientRect())}
        pressedScale={1}
        {...PLAIN_TEXT}
        className={className}
      >
        {children}
      </ZPressable>
      {beside && createPortal(<Bubble text={text} beside={beside} />, document.body)}
    </>
  )
}

function Bubble({ text, beside: { top, bottom } }: { text: string; beside: DOMRect }) {
  return (
    <div
      style={top > innerHeight / 2 ? { bottom: innerHeight - top + GAP_PX } : { top: bottom + GAP_PX }}
      className="pointer-events-none fixed inset-x-0 z-40 mx-auto flex max-w-column justify-center px-6"
    >
      <div role="tooltip" className="min-w-0 rounded-md bg-foreground px-3 py-2 shadow-float">
        <p className="line-clamp-12 whitespace-pre-line text-body-small text-card">{text}</p>
      </div>
    </div>
  )
}
