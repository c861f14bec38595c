import { outgoingFile, preparePhoto } from '~/core/media/outgoing_file'
import { type SendOptions, sendMedia } from '~/core/media/send_media'
import type { ApiClient } from '~/core/network/api_client'
import { apiClientProvider } from '~/core/network/api_client_provider'
import { AppException } from '~/core/network/api_error'
import { picker } from '~/platform/media/picker'
import { provider } from '~/platform/providers/container'
import { validateListingUpload } from '../domain/media_upload'

const MAX_PICKED_PHOTO_BYTES = 60 * 1024 * 1024

/** A pick is null when the agent cancels. Its path is in the register of `files`; the caller frees it. */
export interface ListingMediaService {
  pick(camera: boolean): Promise<string | null>
  pickVideo(): Promise<string | null>
  /** Checks, shrinks and stores one file, and gives its path on the server. */
  upload(path: string, options: SendOptions): Promise<string>
}

export class DeviceListingMediaService implements ListingMediaService {
  readonly #client: ApiClient

  constructor(client: ApiClient) {
    this.#client = client
  }

  pick(camera: boolean) {
    return picker.pick('image', camera ? 'camera' : 'gallery')
  }

  pickVideo() {
    return picker.pick('video', 'gallery')
  }

  async upload(path: string, options: SendOptions) {
    const picked = outgoingFile(path)
    const isPhoto = picked.type.startsWith('image/')
    if (isPhoto && picked.size > MAX_PICKED_PHOTO_BYTES)
      throw new AppException('حجم عکس بیش از ۶۰ مگابایت است؛ نسخهٔ کم‌حجم‌تری را انتخاب کنید.')
    const file = isPhoto ? await preparePhoto(path, 'listing') : picked
    const refusal = validateListingUpload(file.type, file.size)
    if (refusal) throw new AppException(refusal)
    const missing = 'آدرس عکس دریافت نشد؛ بارگذاری را دوباره انجام دهید.'
    return sendMedia(this.#client, file, { ...options, shouldBePath: true, missing })
  }
}

export const listingMediaServiceProvider = provider<ListingMediaService>(
  ref => new DeviceListingMediaService(ref.watch(apiClientProvider)),
)
