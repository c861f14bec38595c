import type { Drag, DragStart } from '../motion/vertical_drag'

/** Pixels a millisecond from which a lifted finger throws the sheet on. */
const FLING = 0.7
/** A draggable sheet closes at this part of its first snap size. */
const SMALLEST = 0.6

/** Where a sheet comes to rest among the ascending `stops`: the next one when it is thrown, else the nearest. */
export function restingStop(stops: readonly number[], size: number, velocity: number): number {
  const next = velocity > 0 ? stops.findLast(stop => stop < size) : stops.find(stop => stop > size)
  if (Math.abs(velocity) >= FLING && next !== undefined) return next
  return stops.reduce((best, stop) => (Math.abs(stop - size) < Math.abs(best - size) ? stop : best))
}

/** A sheet as tall as its content follows the finger down, and closes past its half. */
export function dragSheet(sheet: HTMLElement, start: DragStart, dismiss: () => void): Drag | undefined {
  if (!start.isDown || start.isScrolled) return undefined
  const height = sheet.offsetHeight
  let lowered = 0
  return {
    move(distance) {
      lowered = Math.max(0, distance)
      hold(sheet, lowered)
    },
    end: velocity => release(sheet, restingStop([0, height], height - lowered, velocity) === 0 ? dismiss : undefined),
    cancel: () => release(sheet),
  }
}

/** A draggable sheet grows before its list scrolls, and shrinks when its list is at the top. */
export function dragBetweenSizes(
  sheet: HTMLElement,
  { isDown, isScrolled, scroller }: DragStart,
  snapSizes: readonly number[],
  dismiss: () => void,
): Drag | undefined {
  const available = sheet.parentElement?.offsetHeight ?? innerHeight
  const [first, last] = [Math.min(...snapSizes), Math.max(...snapSizes)]
  const smallest = first * SMALLEST
  const initial = sheet.offsetHeight / available
  if (isScrolled || (!isDown && initial > last - 0.01)) return undefined
  let size = initial
  function settle(stop: number) {
    sheet.style.height = `${Math.max(stop, first) * 100}%`
    release(sheet, stop === smallest ? dismiss : undefined)
  }
  return {
    move(distance) {
      const wanted = initial - distance / available
      size = Math.min(wanted, last)
      // Below the first size it slides instead of shrinking, which costs no layout and squeezes nothing.
      sheet.style.height = `${Math.max(size, first) * 100}%`
      hold(sheet, Math.max(0, first - size) * available)
      if (scroller) scroller.scrollTop = (wanted - size) * available
    },
    end: velocity => settle(restingStop([smallest, ...snapSizes], size, velocity)),
    cancel: () => settle(restingStop(snapSizes, size, 0)),
  }
}

function hold(sheet: HTMLElement, lowered: number) {
  sheet.style.transition = 'none'
  sheet.style.translate = `0 ${lowered}px`
}

/** Hands the sheet back to its style sheet, which takes it out, or back up when its content refuses to go. */
function release(sheet: HTMLElement, dismiss?: () => void) {
  sheet.style.transition = ''
  sheet.style.translate = ''
  // It is moving already: the usual exit would stop it and start again.
  sheet.style.setProperty('--exit-curve', dismiss ? 'var(--ease-standard)' : null)
  dismiss?.()
}
