import {
  ADTS,
  BlobSource,
  EncodedPacketSink,
  FLAC,
  Input,
  type InputTrack,
  MATROSKA,
  MP3,
  MP4,
  OGG,
  QTFF,
  WAVE,
  WEBM,
} from 'mediabunny'
import { EngineError } from '../engine_error'

const FORMATS = [MP4, QTFF, WEBM, MATROSKA, WAVE, OGG, FLAC, MP3, ADTS]

/** The caller disposes it, which also closes its decoders. */
export function openInput(content: Blob): Input {
  return new Input({ source: new BlobSource(content, { maxCacheSize: 2 ** 21 }), formats: FORMATS })
}

/** Fails now for what would otherwise fail in the middle of a build. */
export async function checkPlayable(track: InputTrack): Promise<void> {
  if (!(await track.canDecode())) throw new EngineError('unsupported', `No decoder for ${await track.getCodec()}`)
  // The index of a file that was cut short still lists every packet.
  if (!(await new EncodedPacketSink(track).getPacket(Number.POSITIVE_INFINITY))) {
    throw new EngineError('unsupported', 'The file is cut short')
  }
}

export async function playableVideoTrack(input: Input) {
  const track = await input.getPrimaryVideoTrack()
  if (!track) throw new EngineError('unsupported', 'The file holds no video')
  await checkPlayable(track)
  return track
}
