import type { KeyboardEvent } from 'react'

/**
 * Moves the focus among the buttons of a row, or of a grid whose rows have `columns`. Right to left, the next one lies
 * on the left.
 */
export const moveFocusByArrows =
  (columns = 0) =>
  (event: KeyboardEvent<HTMLElement>): void => {
    const steps: Record<string, number> = { ArrowLeft: 1, ArrowRight: -1, ArrowUp: -columns, ArrowDown: columns }
    const step = steps[event.key]
    if (!step) return
    event.preventDefault()
    const buttons = [...event.currentTarget.querySelectorAll('button')]
    buttons[buttons.indexOf(event.target as HTMLButtonElement) + step]?.focus()
  }
