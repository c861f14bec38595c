import { AudioSample, AudioSampleSource, BufferTarget, Mp4OutputFormat, Output } from 'mediabunny'
import { AAC_QUALITY, prepareAacEncoder } from '~/platform/media/aac_encoder'
import { closeMicrophone, openMicrophone } from '~/platform/media/microphone'
import { privateFiles } from '~/platform/storage/private_files'
import { asEngineError, EngineError, failsAs } from '../engine_error'
import { limits } from '../project/limits'
import type { CaptureOrder, CapturePiece } from './capture.worker'
import captureUrl from './capture.worker?worker&url'

/** A headset may run at a rate that the encoder does not take. */
const FILE_RATE = 48_000

/** One take from the microphone. It holds the microphone until `stop` or `cancel`. */
export interface VoiceRecording {
  /** How much has been recorded, without the pauses. Unlike a count of ticks it stays true in a hidden page. */
  readonly seconds: number
  /** The loudest sample of the last moment, 0..1. */
  level(): number
  pause(): void
  resume(): void
  /** Writes the file. Fails, and writes none, when the take is too short to be used. */
  stop(): Promise<void>
  cancel(): Promise<void>
}

/** Records AAC for a path of the private file system. What comes after `maxSeconds` is left out. */
export async function startRecording(path: string, maxSeconds: number): Promise<VoiceRecording> {
  await failsAs('encoder', prepareAacEncoder())
  const stream = await failsAs('io', openMicrophone())
  let context: AudioContext | undefined
  try {
    context = new AudioContext()
    return await record(context, stream, path, maxSeconds)
  } catch (error) {
    closeMicrophone(stream)
    await context?.close()
    throw asEngineError(error, 'encoder')
  }
}

async function record(
  context: AudioContext,
  stream: MediaStream,
  path: string,
  maxSeconds: number,
): Promise<VoiceRecording> {
  if (stream.getAudioTracks().length === 0) throw new EngineError('io', 'The microphone gives no sound')
  const { sampleRate } = context
  const track = new AudioSampleSource({ codec: 'aac', quality: AAC_QUALITY, transform: { sampleRate: FILE_RATE } })
  const target = new BufferTarget()
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target })
  output.addAudioTrack(track)
  await Promise.all([output.start(), context.audioWorklet.addModule(captureUrl)])

  const capture = new AudioWorkletNode(context, 'capture', {
    channelCount: 1,
    channelCountMode: 'explicit',
    processorOptions: { maxLength: Math.ceil(maxSeconds * sampleRate) },
  })
  const microphone = context.createMediaStreamSource(stream)
  // It gives out silence: only what leads to the speaker is sure to be run.
  microphone.connect(capture).connect(context.destination)
  const send = (order: CaptureOrder) => capture.port.postMessage(order)

  let seconds = 0
  let length = 0
  let failure: unknown
  let encoded = Promise.resolve()
  const captured = Promise.withResolvers<void>()
  capture.port.onmessage = ({ data }: MessageEvent<CapturePiece>) => {
    if (!data) return captured.resolve()
    const shape = { format: 'f32-planar', numberOfChannels: 1, sampleRate } as const
    const sample = new AudioSample({ ...shape, data, timestamp: length / sampleRate })
    length += data.length
    seconds = Math.min(length / sampleRate, maxSeconds)
    encoded = encoded
      .then(() => track.add(sample))
      .catch(error => {
        failure ??= error
      })
      .finally(() => sample.close())
  }
  send('resume')

  let isOpen = true
  const release = async () => {
    if (!isOpen) return
    isOpen = false
    closeMicrophone(stream)
    send('end')
    await captured.promise
    await context.close()
  }
  return {
    get seconds() {
      return seconds
    },
    level: levelMeter(microphone),
    pause: () => send('pause'),
    resume: () => send('resume'),
    async stop() {
      await release()
      await encoded
      if (seconds < limits.minLayer) failure ??= new EngineError('encoder', 'The take is too short')
      await failsAs('encoder', failure ? output.cancel() : output.finalize())
      if (failure || !target.buffer) throw asEngineError(failure, 'encoder')
      await failsAs('io', privateFiles.write(path, new Blob([target.buffer])))
    },
    async cancel() {
      if (!isOpen) return
      await release()
      await output.cancel()
    },
  }
}

function levelMeter(microphone: AudioNode) {
  const analyser = new AnalyserNode(microphone.context, { fftSize: 4096 })
  microphone.connect(analyser)
  const samples = new Float32Array(analyser.fftSize)
  return () => {
    analyser.getFloatTimeDomainData(samples)
    return Math.min(
      1,
      samples.reduce((loudest, sample) => Math.max(loudest, Math.abs(sample)), 0),
    )
  }
}
