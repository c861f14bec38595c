import { AppException } from '~/core/network/api_error'

export const MAX_RECEIPT_BYTES = 2 * 1024 * 1024 - 1

/** The tries, best first: the length of the shorter side, and the JPEG quality. */
const LADDER = [
  [1920, 88],
  [1280, 75],
  [960, 60],
  [720, 45],
] as const

export const fitsReceiptLimit = ({ size }: Blob): boolean => size >= 1 && size <= MAX_RECEIPT_BYTES

export type Compressor = (picked: Blob, size: number, quality: number) => Promise<Blob>

/** The best JPEG that fits. Each try starts from the picked picture, so that no loss adds up. */
export async function compressReceiptBytes(picked: Blob, compress: Compressor): Promise<Blob> {
  for (const [size, quality] of LADDER) {
    const jpeg = await compress(picked, size, quality)
    if (fitsReceiptLimit(jpeg)) return jpeg
  }
  throw new AppException('حجم رسید کمتر از ۲ مگابایت نشد؛ تصویر کوچک‌تری انتخاب کنید')
}
