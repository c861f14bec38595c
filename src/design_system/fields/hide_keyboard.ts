import type { TouchEvent } from 'react'

/** Hides the keyboard when a form is scrolled, as its `onTouchMove`. A drag in the focused field moves its cursor. */
export function hideKeyboardOnDrag({ target }: TouchEvent): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && focused.matches('input, textarea') && focused !== target) focused.blur()
}
