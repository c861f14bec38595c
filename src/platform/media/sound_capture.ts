// Read on the page, a microphone loses what is said while the page is busy. This gathers it on the audio thread.
// It brings the MP4 library with it: import it on demand.
import { AudioSample, AudioSampleSource } from 'mediabunny'
import { AAC_QUALITY } from './aac_encoder'
import type { CaptureOrder, CapturePiece } from './sound_capture.worker'
import captureUrl from './sound_capture.worker?worker&url'

/** A headset may run at a rate that the encoder does not take. */
const FILE_RATE = 48_000

export interface SoundCapture {
  readonly microphone: AudioNode
  /** A take, paused until its first `resume`. What comes after `maxSeconds` is left out. */
  newTake(maxSeconds: number): SoundTake
  /** The stream stays open. */
  close(): Promise<void>
}

export interface SoundTake {
  /** Mono AAC, for an output that has started before the first `resume`. */
  readonly track: AudioSampleSource
  /** How much has been recorded, without the pauses. */
  readonly seconds: number
  /** Why the encoder gave up, if it did. */
  readonly failure: unknown
  pause(): void
  resume(): void
  /** Settles when the track has been given all that was said. */
  end(): Promise<void>
}

export async function openSoundCapture(stream: MediaStream): Promise<SoundCapture> {
  const context = new AudioContext()
  try {
    await context.audioWorklet.addModule(captureUrl)
    const microphone = context.createMediaStreamSource(stream)
    return { microphone, newTake: maxSeconds => newTake(context, microphone, maxSeconds), close: () => context.close() }
  } catch (error) {
    await context.close()
    throw error
  }
}

function newTake(context: AudioContext, microphone: AudioNode, maxSeconds: number): SoundTake {
  const { sampleRate } = context
  const track = new AudioSampleSource({ codec: 'aac', quality: AAC_QUALITY, transform: { sampleRate: FILE_RATE } })
  const capture = new AudioWorkletNode(context, 'capture', {
    channelCount: 1,
    channelCountMode: 'explicit',
    processorOptions: { maxLength: Math.ceil(maxSeconds * sampleRate) },
  })
  // It gives out silence: only what leads to the speaker is sure to be run.
  microphone.connect(capture).connect(context.destination)
  const send = (order: CaptureOrder) => capture.port.postMessage(order)

  let length = 0
  let failure: unknown
  let encoded = Promise.resolve()
  const captured = Promise.withResolvers<void>()
  // A closed context answers no more.
  context.addEventListener('statechange', () => context.state === 'closed' && captured.resolve())
  capture.port.onmessage = ({ data }: MessageEvent<CapturePiece>) => {
    if (!data) return captured.resolve()
    const shape = { format: 'f32-planar', numberOfChannels: 1, sampleRate } as const
    const sample = new AudioSample({ ...shape, data, timestamp: length / sampleRate })
    length += data.length
    encoded = encoded
      .then(() => track.add(sample))
      .catch(error => {
        failure ??= error
      })
      .finally(() => sample.close())
  }

  return {
    track,
    get seconds() {
      return Math.min(length / sampleRate, maxSeconds)
    },
    get failure() {
      return failure
    },
    pause: () => send('pause'),
    resume() {
      // A context that was opened without a tap may stand still.
      if (context.state === 'suspended') void context.resume()
      send('resume')
    },
    async end() {
      send('end')
      await captured.promise
      await encoded
    },
  }
}
