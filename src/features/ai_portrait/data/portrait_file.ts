import { mimeFromPath, PHOTO_TYPES } from '~/core/media/media_rules'
import { AppException } from '~/core/network/api_error'

/** The downloaded picture as the share sheet takes it: Chromium refuses a name or a type that it does not know. */
export function portraitFile(url: string, content: Blob): File {
  if (content.size === 0) throw new AppException('دریافت تصویر ممکن نشد.')
  const name = new URL(url).pathname.split('/').at(-1) || 'portrait'
  const typeByName = mimeFromPath(name)
  if (PHOTO_TYPES.includes(typeByName)) return new File([content], `zolvane-${name}`, { type: typeByName })
  const type = PHOTO_TYPES.includes(content.type) ? content.type : 'image/jpeg'
  return new File([content], `zolvane-${name}.${type.replace('image/', '').replace('jpeg', 'jpg')}`, { type })
}
