/** Tells its listeners at once, in the order in which they came. */
export class Emitter<T = void> {
  readonly #listeners = new Set<(value: T) => void>()

  /** Calls back until the returned function is called. Fits `useSyncExternalStore`. */
  readonly subscribe = (listener: (value: T) => void): (() => void) => {
    this.#listeners.add(listener)
    return () => {
      this.#listeners.delete(listener)
    }
  }

  emit(value: T): void {
    for (const listener of [...this.#listeners]) if (this.#listeners.has(listener)) listener(value)
  }
}
