type Action = () => void

/**
 * What entries have asked back to do. One entry may ask several times, as two steps do while one fades into the other:
 * the latest counts, and each takes away only its own.
 */
export class EntryActions {
  #all: readonly { key: number; action: Action }[] = []

  get isEmpty(): boolean {
    return this.#all.length === 0
  }

  has(key: number): boolean {
    return this.get(key) !== undefined
  }

  get(key: number): Action | undefined {
    return this.#all.findLast(one => one.key === key)?.action
  }

  /** Counts until the returned function is called. */
  add(key: number, action: Action): () => void {
    const own = { key, action }
    this.#all = [...this.#all, own]
    return () => {
      this.#all = this.#all.filter(one => one !== own)
    }
  }
}
