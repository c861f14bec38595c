import { type ReactNode, useEffect, useRef } from 'react'
import { zEntrance } from '../motion/z_entrance'
import { ZMotion } from '../theme/z_motion'
import { scrollIntoSight } from './scroll_into_sight'

/** A block that appears far from the button that caused it: it fades in, and the page glides to it. Anew for each `key`. */
export function ZRevealed({ children }: { children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => scrollIntoSight(box.current, { durationMs: ZMotion.slowMs, easing: 'emphasized' }), [])
  return (
    <div ref={box} {...zEntrance(0, 'scroll-mt-3')}>
      {children}
    </div>
  )
}
