import type { TouchEvent } from 'react'

/** As a form's `onTouchMove`, hides the keyboard at a scroll. A drag in the focused field only moves its cursor. */
export function hideKeyboardOnDrag({ target }: TouchEvent): void {
  const focused = document.activeElement
  if (focused instanceof HTMLElement && focused.matches('input, textarea') && focused !== target) focused.blur()
}
