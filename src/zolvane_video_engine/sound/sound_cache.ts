import { breathe } from './breathe'
import { SAMPLE_RATE } from './pcm'
import type { SoundMaker } from './sound_maker'
import type { SoundRecipe } from './sound_messages'

/** The decoded and stretched sounds of the latest mix, so that the next one makes only what an edit has changed. */
export class SoundCache {
  readonly #sounds = new Map<string, AudioBuffer | null>()

  /** Null for a file without sound. */
  async get(recipe: SoundRecipe, maker: SoundMaker): Promise<AudioBuffer | null> {
    const key = JSON.stringify(recipe)
    let sound = this.#sounds.get(key)
    if (sound === undefined) {
      sound = await bufferOf(recipe, maker)
      this.#sounds.set(key, sound)
    }
    return sound
  }

  keepOnly(recipes: readonly SoundRecipe[]): void {
    const wanted = new Set(recipes.map(recipe => JSON.stringify(recipe)))
    for (const key of this.#sounds.keys()) if (!wanted.has(key)) this.#sounds.delete(key)
  }
}

async function bufferOf(recipe: SoundRecipe, maker: SoundMaker) {
  const channels = await maker.make(recipe)
  if (!channels) return null
  const sound = new AudioBuffer({
    length: Math.max(1, Math.round(recipe.length * SAMPLE_RATE)),
    numberOfChannels: channels.length,
    sampleRate: SAMPLE_RATE,
  })
  for (const [index, samples] of channels.entries()) {
    for (let at = 0; at < sound.length; at += SAMPLE_RATE) {
      sound.copyToChannel(samples.subarray(at, at + SAMPLE_RATE), index, at)
      await breathe()
    }
  }
  return sound
}
