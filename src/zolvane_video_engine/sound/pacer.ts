const SLICE_MS = 8

/** Cuts long work on the page into short tasks, and ends it once `signal` is aborted. */
export class Pacer {
  readonly #signal: AbortSignal | undefined
  #sliceStart = performance.now()

  constructor(signal?: AbortSignal) {
    this.#signal = signal
  }

  /** To be awaited between two small steps of the work. */
  async breathe(): Promise<void> {
    if (performance.now() - this.#sliceStart > SLICE_MS) {
      await nextTask()
      this.#sliceStart = performance.now()
    }
    this.#signal?.throwIfAborted()
  }
}

/** By a message, since a hidden page gets one timer a second or fewer. */
function nextTask() {
  const { port1, port2 } = new MessageChannel()
  return new Promise(resolve => {
    port1.onmessage = resolve
    port2.postMessage(null)
  }).finally(() => port1.close())
}
