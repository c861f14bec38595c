import { clipSourceAt } from '../project/timeline'
import { decodeSound } from './decode_sound'
import type { Pacer } from './pacer'
import { SAMPLE_RATE } from './pcm'
import { resample } from './resample'
import type { SoundRecipe } from './sound_plan'
import { stretch } from './stretch'

/** The decoded and stretched sounds of the latest mix, so that the next one makes only what an edit has changed. */
export class SoundCache {
  readonly #sounds = new Map<string, AudioBuffer | null>()

  /** Null for a file without sound. */
  async get(recipe: SoundRecipe, pacer: Pacer): Promise<AudioBuffer | null> {
    const key = JSON.stringify(recipe)
    let sound = this.#sounds.get(key)
    if (sound === undefined) {
      sound = await makeSound(recipe, pacer)
      this.#sounds.set(key, sound)
    }
    return sound
  }

  keepOnly(recipes: readonly SoundRecipe[]): void {
    const wanted = new Set(recipes.map(recipe => JSON.stringify(recipe)))
    for (const key of this.#sounds.keys()) if (!wanted.has(key)) this.#sounds.delete(key)
  }
}

async function makeSound({ clip, length, pitch }: SoundRecipe, pacer: Pacer) {
  const decoded = await decodeSound(clip.path, clip.sourceStart, clipSourceAt(clip, length), pacer)
  if (!decoded) return null
  // A higher voice is one that was made longer and is then played faster.
  const isAsRecorded = pitch === 1 && (clip.speedPoints ?? [clip]).every(({ speed }) => speed === 1)
  const { channels, sampleRate } = isAsRecorded
    ? decoded
    : await stretch(decoded, length * pitch, t => clipSourceAt(clip, t / pitch) - clip.sourceStart, pacer)
  const pcm = await resample({ channels, sampleRate: sampleRate * pitch }, pacer)
  const sound = new AudioBuffer({
    length: Math.max(1, Math.round(length * SAMPLE_RATE)),
    numberOfChannels: pcm.channels.length,
    sampleRate: SAMPLE_RATE,
  })
  for (const [index, samples] of pcm.channels.entries()) {
    await pacer.breathe()
    sound.copyToChannel(samples, index)
  }
  return sound
}
