import { files } from '~/platform/storage/files'
import { compressionPlan } from './compression_plan'
import { decodePhoto } from './encode_photo'
import { MAX_PHOTO_BYTES, mimeFromPath, needsPreparation } from './media_rules'
import { MediaUploadException } from './media_upload_exception'

/** The file at `path` byte for byte, with the name and the type that the path gives. */
export function outgoingFile(path: string): File {
  return new File([files.read(path)], path.replace(/^.*[/\\]/s, ''), { type: mimeFromPath(path) })
}

/**
 * The file at `path`, as a JPEG of at most 2 MiB named after `namePrefix` where `needsPreparation` says so.
 * The result is in no register, so nothing is left to clean up.
 */
export async function preparePhoto(path: string, namePrefix: 'profile' | 'listing'): Promise<File> {
  const photo = outgoingFile(path)
  if (!needsPreparation(photo.type, photo.size)) return photo
  const image = await decodePhoto(photo)
  try {
    for (const attempt of compressionPlan(image.width, image.height)) {
      const jpeg = await image.toJpeg(attempt)
      if (!jpeg || jpeg.size > MAX_PHOTO_BYTES) continue
      return new File([jpeg], `${namePrefix}_${Date.now() * 1000}.jpg`, { type: 'image/jpeg' })
    }
  } finally {
    image.close()
  }
  throw new MediaUploadException('این عکس بیش از حد بزرگ است و کوچک نشد؛ نسخهٔ کم‌حجم‌تری را انتخاب کنید.')
}
