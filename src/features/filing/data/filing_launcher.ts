import { launcher } from '~/platform/device/launcher'
import { provider } from '~/platform/providers/container'

/** Opens the browser, the dialler or the messaging app, and says whether it did. Call it inside the touch. */
export interface FilingLauncher {
  openUrl(url: string): boolean
  call(phone: string): boolean
  sms(phone: string): boolean
}

function launch(link: string): boolean {
  try {
    return launcher.open(link)
  } catch {
    return false
  }
}

export const filingLauncherProvider = provider<FilingLauncher>(() => ({
  openUrl: launch,
  call: phone => launch(`tel:${phone}`),
  sms: phone => launch(`sms:${phone}`),
}))
