import { BlobSource, Input, MP4, QTFF } from 'mediabunny'

/** Reads a video's length. This is a module of its own, so that the library's MP4 reader loads alone and on demand. */
export async function readDurationMs(content: Blob): Promise<number> {
  const input = new Input({ source: new BlobSource(content), formats: [MP4, QTFF] })
  try {
    const seconds = (await input.getPrimaryVideoTrack()) ? await input.computeDuration() : 0
    if (seconds > 0) return Math.round(seconds * 1000)
    throw new DOMException('The file holds no video', 'EncodingError')
  } finally {
    input.dispose()
  }
}
