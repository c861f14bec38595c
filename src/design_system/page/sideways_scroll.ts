import { type RefObject, useEffect, useState } from 'react'
import { curve, motion, ZMotion } from '../theme/z_motion'

/** Whether more of a sideways scroller's one child lies beyond its start and its end. */
export function useHiddenEnds(scroller: RefObject<HTMLElement | null>): { start: boolean; end: boolean } {
  const [start, setStart] = useState(false)
  const [end, setEnd] = useState(false)

  useEffect(() => {
    const element = scroller.current
    if (!element) return
    const track = () => {
      // Right to left, the offset counts down from zero.
      const offset = Math.abs(element.scrollLeft)
      setStart(offset > 1)
      setEnd(offset < element.scrollWidth - element.clientWidth - 1)
    }
    const sizes = new ResizeObserver(track)
    for (const box of [element, ...element.children]) sizes.observe(box)
    element.addEventListener('scroll', track, { passive: true })
    return () => {
      sizes.disconnect()
      element.removeEventListener('scroll', track)
    }
  }, [scroller])

  return { start, end }
}

/** Scrolls this scroller alone, where `scrollIntoView` would move the page too. The returned function stops it. */
export function scrollToMiddle(scroller: Element, item: Element): () => void {
  const middleOf = (element: Element) => {
    const { left, width } = element.getBoundingClientRect()
    return left + width / 2
  }
  const from = scroller.scrollLeft
  const distance = middleOf(item) - middleOf(scroller)
  // An animation of nothing lends its clock and its curve.
  const clock = new KeyframeEffect(null, null, { duration: motion(ZMotion.mediumMs), easing: curve('standard') })
  new Animation(clock).play()

  let frame = 0
  function step() {
    const { progress } = clock.getComputedTiming()
    scroller.scrollLeft = from + distance * (progress ?? 1)
    if (progress !== null) frame = requestAnimationFrame(step)
  }
  step()
  return () => cancelAnimationFrame(frame)
}
