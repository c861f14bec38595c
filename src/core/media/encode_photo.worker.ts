import { drawOnWhite } from '../../platform/media/draw_on_white'
import { fittedSize } from './compression_plan'
import type { PhotoJob } from './encode_photo'

async function encode({ photo, quality, ...bounds }: PhotoJob): Promise<Blob> {
  const bitmap = await createImageBitmap(photo)
  const { width, height } = fittedSize(bitmap.width, bitmap.height, bounds)
  return drawOnWhite(bitmap, width, height).convertToBlob({ type: 'image/jpeg', quality: quality / 100 })
}

// After a failure, the page encodes the photo, with its decoder for HEIC, and tells the agent if that fails too.
addEventListener('message', async ({ data }: MessageEvent<PhotoJob>) =>
  postMessage(await encode(data).catch(() => null)),
)
