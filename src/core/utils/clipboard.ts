import { clipboard } from '~/platform/device/clipboard'

/** False when the device refuses; the caller says so in its own words. Call it inside the tap. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await clipboard.writeText(text)
    return true
  } catch (error) {
    if (error instanceof DOMException) return false
    throw error
  }
}
