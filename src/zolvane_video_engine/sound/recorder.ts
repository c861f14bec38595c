import { BufferTarget, MediaStreamAudioTrackSource, Mp4OutputFormat, Output } from 'mediabunny'
import { AAC_QUALITY, prepareAacEncoder } from '~/platform/media/aac_encoder'
import { closeMicrophone, openMicrophone } from '~/platform/media/microphone'
import { privateFiles } from '~/platform/storage/private_files'
import { asEngineError, EngineError, failsAs } from '../engine_error'
import { limits } from '../project/limits'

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
  try {
    return await record(stream, path, maxSeconds)
  } catch (error) {
    closeMicrophone(stream)
    throw asEngineError(error, 'encoder')
  }
}

async function record(stream: MediaStream, path: string, maxSeconds: number): Promise<VoiceRecording> {
  const [track] = stream.getAudioTracks()
  if (!track) throw new EngineError('io', 'The microphone gives no sound')
  let seconds = 0
  let failure: unknown
  const source = new MediaStreamAudioTrackSource(track, {
    codec: 'aac',
    quality: AAC_QUALITY,
    transform: {
      process(sample) {
        seconds = Math.min(sample.timestamp + sample.duration, maxSeconds)
        return sample.timestamp < maxSeconds ? sample : null
      },
    },
  })
  source.errorPromise.catch(error => (failure = error))
  const target = new BufferTarget()
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target })
  output.addAudioTrack(source)
  await output.start()
  const meter = levelMeter(stream)

  let isOpen = true
  const release = async () => {
    if (!isOpen) return
    isOpen = false
    closeMicrophone(stream)
    await meter.close()
  }
  return {
    get seconds() {
      return seconds
    },
    level: meter.level,
    pause: () => source.pause(),
    resume: () => source.resume(),
    async stop() {
      await release()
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

function levelMeter(stream: MediaStream) {
  const context = new AudioContext()
  const analyser = new AnalyserNode(context, { fftSize: 4096 })
  context.createMediaStreamSource(stream).connect(analyser)
  const samples = new Float32Array(analyser.fftSize)
  return {
    level() {
      analyser.getFloatTimeDomainData(samples)
      return Math.min(
        1,
        samples.reduce((loudest, sample) => Math.max(loudest, Math.abs(sample)), 0),
      )
    },
    close: () => context.close(),
  }
}
