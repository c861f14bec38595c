import { useState } from 'react'
import { Latest, type Lifetime, useLifetime } from './latest'

/** Runs the last of a burst of actions once the burst pauses, and none after `owner` has ended. */
export class Debouncer {
  readonly #delayMs: number
  readonly #latest: Latest

  constructor(delayMs: number, owner?: Lifetime) {
    this.#delayMs = delayMs
    this.#latest = new Latest(owner)
  }

  /** The action's signal is aborted by the next `schedule` or `cancel`, so it also guards the action's answer. */
  schedule(action: (signal: AbortSignal) => unknown): void {
    const signal = this.#latest.next()
    if (signal.aborted) return
    const timer = setTimeout(() => action(signal), this.#delayMs)
    signal.addEventListener('abort', () => clearTimeout(timer))
  }

  cancel(): void {
    this.#latest.cancel()
  }
}

/** Returns a debouncer that ends with the calling component. */
export function useDebouncer(delayMs: number): Debouncer {
  const lifetime = useLifetime()
  return useState(() => new Debouncer(delayMs, lifetime))[0]
}
