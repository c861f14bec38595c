import { PHOTO_TYPES, validateMediaUpload } from '~/core/media/media_rules'
import type { ListingMedia } from './listing_models'

const MAX_PHOTOS = 15
const MAX_VIDEOS = 2

export function listingMediaCountError(media: readonly Pick<ListingMedia, 'kind'>[]): string | null {
  const count = (kind: string) => media.filter(item => item.kind === kind).length
  const isTooMany = count('image') > MAX_PHOTOS || count('video') > MAX_VIDEOS
  return isTooMany ? 'حداکثر ۱۵ عکس و ۲ ویدیو می‌توانید اضافه کنید.' : null
}

export function validateListingUpload(mime: string, sizeBytes: number): string | null {
  const isAccepted = PHOTO_TYPES.includes(mime) || mime === 'video/mp4'
  return isAccepted ? validateMediaUpload(mime, sizeBytes) : 'عکس یا ویدیوی MP4 انتخاب کنید.'
}
