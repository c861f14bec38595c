import { useSyncExternalStore } from 'react'
import { Emitter } from './emitter'

/** The state of a controller that lives as long as its screen. What outlives a screen is a provider. */
export abstract class Store<State extends object> {
  #state: State
  readonly #changes = new Emitter()
  readonly subscribe = this.#changes.subscribe

  constructor(state: State) {
    this.#state = state
  }

  get state(): State {
    return this.#state
  }

  protected set(change: Partial<State>): void {
    this.#state = { ...this.#state, ...change }
    this.#changes.emit()
  }
}

export function useStore<State extends object>(store: Store<State>): State {
  return useSyncExternalStore(store.subscribe, () => store.state)
}
