const LONG_PRESS_MS = 500
/** A finger that has moved further is dragging, not pressing. */
const SLOP_PX = 12
const CONTROLS = '.z-pressable, button, a[href], input, textarea, select, label, [role=button], [role=slider]'

let hasLongPressed = false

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

/**
 * True once for each touch: Android sends a context menu of its own beside ours. The click that may end the touch is
 * swallowed wherever it falls, since the long press has often opened a sheet under the finger by then.
 */
export function claimLongPress(): boolean {
  if (hasLongPressed) return false
  hasLongPressed = true
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }

  function swallow(click: MouseEvent) {
    // A screen reader's click belongs to no touch.
    if (click.detail === 0) return
    click.preventDefault()
    click.stopPropagation()
  }
  function forget() {
    hasLongPressed = false
    listeners.abort()
  }
  addEventListener('click', swallow, options)
  addEventListener('pointerdown', forget, options)
  addEventListener('keydown', forget, options)
  return true
}
