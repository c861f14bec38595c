import { AudioSampleSink } from 'mediabunny'
import { EngineError } from '../engine_error'
import { withContent } from '../media/open_input'
import { channelOf, soundTrackOf } from './decode_sound'

/** The loudest sample, 0..1, in each of `count` equal stretches of the file. Holds one packet at a time. */
export function peaksOf(content: Blob, count: number): Promise<number[]> {
  return withContent(content, async input => {
    const track = await soundTrackOf(input)
    if (!track) throw new EngineError('unsupported', 'The file has no sound')
    const stretchesPerSecond = count / (await input.computeDuration())
    const levels = new Float32Array(count)
    for await (const sample of new AudioSampleSink(track).samples()) {
      try {
        const [first, step] = [sample.timestamp * stretchesPerSecond, stretchesPerSecond / sample.sampleRate]
        for (let channel = 0; channel < sample.numberOfChannels; channel++) {
          raise(levels, channelOf(sample, channel), first, step)
        }
      } finally {
        sample.close()
      }
    }
    return Array.from(levels, level => Math.min(level, 1))
  })
}

function raise(levels: Float32Array, samples: Float32Array, first: number, step: number) {
  for (let index = 0; index < samples.length; index++) {
    const stretch = Math.floor(first + index * step)
    const level = Math.abs(samples[index] ?? 0)
    if (level > (levels[stretch] ?? 1)) levels[stretch] = level
  }
}
