// The browser's own `MediaRecorder` writes fragments, whose length reads as Infinity. This writes a plain MP4.
// It brings the MP4 library with it: import it on demand.
import {
  BufferTarget,
  getFirstEncodableVideoCodec,
  MediaStreamAudioTrackSource,
  MediaStreamVideoTrackSource,
  Mp4OutputFormat,
  Output,
  Quality,
} from 'mediabunny'
import { AAC_QUALITY, prepareAacEncoder } from './aac_encoder'

/** 45 seconds come to about 14 MB. */
const VIDEO_QUALITY = new Quality({ bitrate: 2_500_000 })

export interface Recording {
  /** Ends the recording and gives its file. */
  finish(): Promise<Blob>
  cancel(): Promise<void>
}

export interface Mp4Recorder {
  /** Whatever comes after `maxSeconds` is left out, however late the recording is ended. */
  start(maxSeconds: number): Promise<Recording>
}

/** Finds the encoders for a stream with picture and sound, so that a recording can begin without a wait. */
export async function prepareMp4Recorder(stream: MediaStream): Promise<Mp4Recorder> {
  const [picture] = stream.getVideoTracks()
  const [sound] = stream.getAudioTracks()
  const codec = await getFirstEncodableVideoCodec(['avc', 'vp9'], { quality: VIDEO_QUALITY })
  if (!picture || !sound || !codec) throw new DOMException('The stream cannot be recorded', 'NotSupportedError')
  await prepareAacEncoder()

  const start: Mp4Recorder['start'] = async maxSeconds => {
    const process = <Sample extends { timestamp: number; duration: number }>(sample: Sample) =>
      sample.timestamp + sample.duration <= maxSeconds ? sample : null
    const video = new MediaStreamVideoTrackSource(picture, {
      codec,
      quality: VIDEO_QUALITY,
      sizeChangeBehavior: 'cover',
      // A phone may deliver its frames lying down, with a note on how to turn them that only drawing follows.
      transform: { force: true, process },
    })
    const audio = new MediaStreamAudioTrackSource(sound, {
      codec: 'aac',
      quality: AAC_QUALITY,
      transform: { process },
    })
    const target = new BufferTarget()
    const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'in-memory' }), target })
    output.addVideoTrack(video)
    output.addAudioTrack(audio)
    let failure: unknown
    for (const source of [video, audio]) source.errorPromise.catch(error => (failure ??= error))
    await output.start()
    return {
      async finish() {
        await (failure ? output.cancel() : output.finalize())
        if (failure || !target.buffer) throw failure
        return new Blob([target.buffer], { type: 'video/mp4' })
      },
      cancel: () => output.cancel(),
    }
  }
  return { start }
}
