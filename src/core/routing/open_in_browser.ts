import { ZToast } from '~/design_system/overlays/z_toast'
import { launcher } from '~/platform/device/launcher'

/** Call it inside the tap. */
export function openInBrowser(url: string): void {
  if (!launcher.open(url)) ZToast.error('مرورگر باز نشد.')
}
