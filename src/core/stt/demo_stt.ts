const NOTICE = '(متن ثابت نسخهٔ نمایشی)'
const SENTENCES = [
  'مشتری خانه ای صد و بیست متری می خواهد و تا دو و نیم میلیارد تومان بودجه دارد.',
  'واحد های بزرگ تر را نمی پسندد و پانصد میلیون تومان ودیعه می دهد.',
]

/** The speech engine of demo builds. It understands nothing: it gives fixed sentences that say so. */
export class DemoStt {
  readonly supported = true
  #isPrepared = false
  #count = 0

  async prepare(): Promise<void> {
    this.#isPrepared = true
  }

  async transcribe(recording: Blob): Promise<string> {
    if (!this.#isPrepared) throw new Error('The model is not loaded')
    return recording.size === 0 ? '' : `${NOTICE} ${SENTENCES[this.#count++ % SENTENCES.length]}`
  }

  release(): void {
    this.#isPrepared = false
  }
}
