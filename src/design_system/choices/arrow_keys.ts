import type { KeyboardEvent } from 'react'

/**
 * Moves the focus among the buttons of a row, or of a grid whose rows have `columns`, while Tab leaves them all behind.
 * Right to left, the next one lies on the left.
 */
export const moveFocusByArrows =
  (columns = 0) =>
  (event: KeyboardEvent<HTMLElement>): void => {
    const buttons = [...event.currentTarget.querySelectorAll('button')]
    // From its end, the browser goes on by itself.
    if (event.key === 'Tab') buttons.at(event.shiftKey ? 0 : -1)?.focus({ preventScroll: true })
    const steps: Record<string, number> = { ArrowLeft: 1, ArrowRight: -1, ArrowUp: -columns, ArrowDown: columns }
    const step = steps[event.key]
    if (!step) return
    event.preventDefault()
    buttons[buttons.indexOf(event.target as HTMLButtonElement) + step]?.focus()
  }
