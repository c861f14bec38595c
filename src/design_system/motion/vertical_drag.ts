/** A finger that has rested this long before it lifts throws nothing. */
const REST_MS = 80

export interface DragStart {
  isDown: boolean
  /** The nearest list under the finger that has something to scroll. */
  scroller: Element | undefined
  /** Something under the finger is scrolled away from its top. */
  isScrolled: boolean
}

export interface Drag {
  /** `distance` counts downwards from where the drag began. */
  move(distance: number): void
  /** `velocity` is in pixels a millisecond, downwards. */
  end(velocity: number): void
  cancel(): void
}

interface DragOptions {
  /** Never delays scrolling, but cannot keep a list from following the finger too. */
  passive?: boolean
  /** Asks again at every move, so that the drag can take over when a list has reached its top. */
  joinsLate?: boolean
}

/**
 * Offers each finger that moves up or down on `area` to `begin`, and returns the way to stop watching.
 * Touch events, since pointer events end as soon as the browser scrolls. A mouse drags only what has `data-grip`.
 */
export function watchVerticalDrag(
  area: HTMLElement,
  begin: (start: DragStart) => Drag | undefined,
  { passive = false, joinsLate = false }: DragOptions = {},
): () => void {
  const watching = new AbortController()

  function track(
    target: Element,
    origin: Point,
    names: Record<'move' | 'end' | 'cancel', string>,
    source: EventTarget,
  ) {
    const gesture = new AbortController()
    const options = { passive, signal: AbortSignal.any([watching.signal, gesture.signal]) }
    let last = origin
    let velocity = 0
    let drag: Drag | undefined
    let startY = 0

    function move(event: Event) {
      const point = pointOf(event)
      const dy = point.y - last.y
      const isSideways = Math.abs(point.x - last.x) > Math.abs(dy)
      if (last === origin && (isSideways || ownsGesture(target, area))) return gesture.abort()
      if (!drag && dy !== 0) {
        drag = begin({ isDown: dy > 0, ...scrollingUnder(target, area) })
        if (!drag && !joinsLate) return gesture.abort()
        startY = point.y
        // The browser says this by itself only when it scrolls; without it the control under the finger stays pressed.
        if (drag && !passive) target.dispatchEvent(new PointerEvent('pointercancel', { bubbles: true }))
      }
      velocity = 0.3 * velocity + (0.7 * dy) / Math.max(1, point.timeMs - last.timeMs)
      last = point
      if (drag && !passive && event.cancelable) event.preventDefault()
      drag?.move(point.y - startY)
    }
    function finish(event: Event) {
      gesture.abort()
      if (event.type === names.cancel) drag?.cancel()
      else drag?.end(event.timeStamp - last.timeMs > REST_MS ? 0 : velocity)
    }
    source.addEventListener(names.move, move, options)
    source.addEventListener(names.end, finish, options)
    source.addEventListener(names.cancel, finish, options)
  }

  function onTouch(event: TouchEvent) {
    const target = event.target as Element
    // On the target itself: the events of a row that was drawn anew under the finger no longer reach `area`.
    if (event.touches.length === 1) track(target, pointOf(event), TOUCH, target)
  }
  function onMouse(event: MouseEvent) {
    const target = event.target as Element
    if (event.button === 0 && target.closest('[data-grip]')) track(target, pointOf(event), MOUSE, window)
  }
  area.addEventListener('touchstart', onTouch, { passive, signal: watching.signal })
  area.addEventListener('mousedown', onMouse, { signal: watching.signal })
  return () => watching.abort()
}

const TOUCH = { move: 'touchmove', end: 'touchend', cancel: 'touchcancel' }
const MOUSE = { move: 'mousemove', end: 'mouseup', cancel: 'blur' }

type Point = ReturnType<typeof pointOf>

function pointOf(event: Event) {
  const { clientX, clientY } = (event as TouchEvent).touches?.[0] ?? (event as MouseEvent)
  return { x: clientX, y: clientY, timeMs: event.timeStamp }
}

function pathUpTo(area: Element, from: Element | null): Element[] {
  return from && from !== area ? [from, ...pathUpTo(area, from.parentElement)] : []
}

/** Wheels, sliders and pads say with `touch-action` that the finger is theirs. */
function ownsGesture(target: Element, area: Element): boolean {
  return pathUpTo(area, target).some(element => ['none', 'pan-x'].includes(getComputedStyle(element).touchAction))
}

/** A reversed list counts its offset from its end, and its rounded heights may be a pixel out. */
function distanceFromTop(element: Element): number {
  const { flexDirection, overflowY } = getComputedStyle(element)
  const isReversed = flexDirection === 'column-reverse' && overflowY === 'auto'
  return element.scrollTop + (isReversed ? element.scrollHeight - element.clientHeight - 1 : 0)
}

function scrollingUnder(target: Element, area: Element) {
  const path = pathUpTo(area, target)
  return {
    isScrolled: path.some(element => distanceFromTop(element) >= 1),
    scroller: path.find(one => one.scrollHeight > one.clientHeight && getComputedStyle(one).overflowY === 'auto'),
  }
}
