const LONG_PRESS_MS = 500
/** A finger that has moved further is dragging, not pressing. */
const SLOP_PX = 12
const CONTROLS = '.z-pressable, button, a[href], input, textarea, select, label, [role=button], [role=slider]'

/** The element whose long press has run; the click or the context menu that ends that touch must do nothing. */
let longPressed: Element | null = null

/** False for an event of a control inside the element, and for one that React brings up through a portal. */
export function isOwn({ target, currentTarget }: { target: EventTarget; currentTarget: Element }): boolean {
  return target instanceof Element && target.closest(CONTROLS) === currentTarget
}

/** Marks the element as pressed until the touch ends. It writes to the element, so a press redraws no component. */
export function beginPress(element: HTMLElement, down: PointerEvent, scale: number, hasLongPress: boolean): void {
  element.style.setProperty('--pressed-scale', String(scale))
  element.toggleAttribute('data-pressed', true)
  // As an event, the long press reaches the action of the latest render, and none when the element is gone.
  const hold = () => element.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true }))
  const timer = hasLongPress ? setTimeout(hold, LONG_PRESS_MS) : undefined
  const listeners = new AbortController()

  function follow(event: PointerEvent) {
    if (event.pointerId !== down.pointerId) return
    const distance = Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY)
    if (event.type === 'pointermove' && distance <= SLOP_PX) return
    clearTimeout(timer)
    listeners.abort()
    element.removeAttribute('data-pressed')
  }
  for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const) {
    addEventListener(type, follow, { capture: true, signal: listeners.signal })
  }
}

/** True once for each touch: Android sends a context menu of its own beside ours. */
export function claimLongPress(element: Element): boolean {
  if (longPressed === element) return false
  longPressed = element
  return true
}

export function endsLongPress(element: Element, click: MouseEvent): boolean {
  return longPressed === element && click.detail > 0
}

export function forgetLongPress(): void {
  longPressed = null
}
