// Settings of the build, explained in `.env`.
export const supportPhoneUri: string = import.meta.env.VITE_SUPPORT_PHONE_URI
export const supportPhoneText: string = import.meta.env.VITE_SUPPORT_PHONE_TEXT
export const telemarketingPhones: readonly string[] = import.meta.env.VITE_TELEMARKETING_PHONES.match(/\d+/g) ?? []
