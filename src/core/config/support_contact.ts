import { launcher } from '~/platform/device/launcher'
import { provider } from '~/platform/providers/container'

// Settings of the build, explained in `.env`.
export const supportPhoneUri: string = import.meta.env.VITE_SUPPORT_PHONE_URI
export const supportPhoneText: string = import.meta.env.VITE_SUPPORT_PHONE_TEXT
export const telemarketingPhones: readonly string[] = import.meta.env.VITE_TELEMARKETING_PHONES.match(/\d+/g) ?? []

/** Opens a link in another app, and says whether it did. */
export const supportLauncherProvider = provider(() => (uri: string) => launcher.open(uri))
