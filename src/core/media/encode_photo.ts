import { type DecodedImage, images } from '~/platform/media/images'
import { TransportError } from '~/platform/network/http'
import { AppException } from '../network/api_error'
import { fittedSize, type PhotoBounds } from './compression_plan'
import { mimeFromPath } from './media_rules'

const UNREADABLE_MESSAGE = 'این عکس خوانده نشد؛ عکس دیگری را انتخاب کنید.'

/** Any photo that a phone makes, HEIC too. The caller closes it. */
export function decodePhoto(photo: Blob): Promise<DecodedImage> {
  // Browsers give a HEIC file no type.
  const mime = photo.type || (photo instanceof File ? mimeFromPath(photo.name) : '')
  return images.decode(photo, mime).catch(cause => {
    throw cause instanceof TransportError ? cause : new AppException(UNREADABLE_MESSAGE, { cause })
  })
}

/** An upright JPEG on white, without metadata. `quality` runs from 0 to 100. */
export async function encodePhoto(photo: Blob, { quality, ...bounds }: PhotoBounds & { quality: number }) {
  const image = await decodePhoto(photo)
  const jpeg = await image.toJpeg({ ...fittedSize(image.width, image.height, bounds), quality }).finally(image.close)
  if (!jpeg) throw new AppException(UNREADABLE_MESSAGE)
  return jpeg
}
