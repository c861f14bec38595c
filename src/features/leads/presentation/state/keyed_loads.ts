import { Latest, type Lifetime } from '~/platform/state/latest'

/** Loads of which only one for each key is under way, so that a slow server piles nothing up. */
export class KeyedLoads<Key extends string> {
  readonly #owner: Lifetime
  readonly #running = new Map<Key, Latest>()

  constructor(owner: Lifetime) {
    this.#owner = owner
  }

  has(key: Key): boolean {
    return this.#running.has(key)
  }

  /** Does nothing while the key is taken. The failure of a cancelled load is no failure. */
  async run(key: Key, load: (signal: AbortSignal) => Promise<void>, onFailed: (error: unknown) => void): Promise<void> {
    if (this.has(key) || this.#owner.signal.aborted) return
    const own = new Latest(this.#owner)
    const { signal } = own
    this.#running.set(key, own)
    try {
      await load(signal)
    } catch (error) {
      if (!signal.aborted) onFailed(error)
    } finally {
      if (this.#running.get(key) === own) this.cancel(key)
    }
  }

  /** What is under way is out of date: it is aborted, and its key is free at once. */
  cancel(...keys: Key[]): void {
    for (const key of keys) {
      this.#running.get(key)?.cancel()
      this.#running.delete(key)
    }
  }
}
