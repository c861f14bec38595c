// Runs on the audio thread, so that a busy page loses no word: what is posted waits until the page has time for it.
// Pauses and the limit are counted here too, in samples.

export type CaptureOrder = 'pause' | 'resume' | 'end'
/** The next samples; null answers the order to end. */
export type CapturePiece = Float32Array<ArrayBuffer> | null

declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare function registerProcessor(name: string, processor: typeof Capture): void

const PIECE_LENGTH = 4096

class Capture extends AudioWorkletProcessor {
  readonly #piece = new Float32Array(PIECE_LENGTH)
  #length = 0
  #room: number
  #order: CaptureOrder = 'pause'

  constructor({ processorOptions }: { processorOptions: { maxLength: number } }) {
    super()
    this.#room = processorOptions.maxLength
    this.port.onmessage = ({ data: order }: MessageEvent<CaptureOrder>) => {
      this.#order = order
      this.#post()
      if (order === 'end') this.port.postMessage(null satisfies CapturePiece)
    }
  }

  process([input]: Float32Array[][]): boolean {
    const samples = input?.[0]?.subarray(0, this.#room)
    if (samples && this.#order === 'resume') {
      if (this.#length + samples.length > PIECE_LENGTH) this.#post()
      this.#piece.set(samples, this.#length)
      this.#length += samples.length
      this.#room -= samples.length
      if (this.#room === 0) this.#post()
    }
    return this.#order !== 'end'
  }

  #post() {
    if (this.#length > 0) this.port.postMessage(this.#piece.slice(0, this.#length) satisfies CapturePiece)
    this.#length = 0
  }
}

registerProcessor('capture', Capture)
