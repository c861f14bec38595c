import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { zEntrance } from '../motion/z_entrance'
import { ZMotion } from '../theme/z_motion'
import { scrollIntoSight } from './scroll_into_sight'

interface ZRevealedProps {
  /** She has just asked for it. Else the page stays where she is, unless some of the block shows already. */
  isAnswer?: boolean
  children: ReactNode
}

/** A block that appears far from the button that caused it: it fades in, and the page glides to it. Anew for each `key`. */
export function ZRevealed({ isAnswer = true, children }: ZRevealedProps) {
  const box = useRef<HTMLDivElement>(null)
  const reveal = useEffectEvent(() =>
    scrollIntoSight(box.current, { durationMs: ZMotion.slowMs, easing: 'emphasized', onlyIfShown: !isAnswer }),
  )
  useEffect(() => reveal(), [])
  return (
    <div ref={box} {...zEntrance(0, 'scroll-mt-3 empty:hidden')}>
      {children}
    </div>
  )
}
