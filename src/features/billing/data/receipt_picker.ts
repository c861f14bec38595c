import { encodePhoto } from '~/core/media/encode_photo'
import { picker } from '~/platform/media/picker'
import { provider } from '~/platform/providers/container'
import { compressReceiptBytes } from '../domain/receipt'

const MAX_SIDE_PX = 2400

export interface ReceiptPicker {
  /** A JPEG within the upload's limit, or null when the agent closes the gallery. */
  pick(): Promise<Blob | null>
}

export const receiptPickerProvider = provider<ReceiptPicker>(() => ({
  async pick() {
    const [picked] = await picker.pickFiles({ accept: 'image/*' })
    if (!picked) return null
    return compressReceiptBytes(picked, (photo, shortSide, quality) =>
      encodePhoto(photo, { maxSide: MAX_SIDE_PX, shortSide, quality }),
    )
  },
}))
