import type { TouchEvent } from 'react'

/** For the `onTouchMove` of a scrolling form. A drag inside the field itself moves its cursor, and keeps the keyboard. */
export function hideKeyboardOnDrag({ target }: TouchEvent): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && focused.matches('input, textarea') && focused !== target) focused.blur()
}
