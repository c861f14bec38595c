import * as json from '~/core/network/json'
import { isValidMobile, normalizeMobile } from '~/core/utils/mobile'
import { cleanNeighborhoods } from './neighborhoods'
import { Neighborhood, type OnboardingProfile } from './onboarding_profile'

/** Each field of the form with the server's key for it. */
export const SERVER_KEYS = {
  fullName: 'full_name',
  headline: 'headline',
  agencyName: 'agency_name',
  city: 'city',
  phone: 'phone',
  email: 'email',
  bio: 'bio',
  avatarUrl: 'avatar_url',
  introVideoUrl: 'intro_video_url',
  neighborhoods: 'neighborhoods',
} as const

export type ProfileField = keyof typeof SERVER_KEYS
export type ProfileTextField = Exclude<ProfileField, 'neighborhoods'>

export const PROFILE_FIELDS = {
  fullName: json.text,
  headline: json.text,
  agencyName: json.text,
  city: json.text,
  phone: json.text,
  email: json.text,
  bio: json.text,
  avatarUrl: json.text,
  introVideoUrl: json.text,
  neighborhoods: json.list(Neighborhood),
} satisfies Record<ProfileField, unknown>
export type ProfileFormValues = { readonly [Field in ProfileField]: json.Type<(typeof PROFILE_FIELDS)[Field]> }

export function profileFormValues(profile: OnboardingProfile): ProfileFormValues {
  return {
    fullName: profile.fullName,
    headline: profile.headline ?? '',
    agencyName: profile.agencyName ?? '',
    city: profile.city,
    phone: profile.phone ?? '',
    email: profile.email ?? '',
    bio: profile.bio ?? '',
    avatarUrl: profile.avatarUrl ?? '',
    introVideoUrl: profile.introVideoUrl ?? '',
    neighborhoods: profile.neighborhoods,
  }
}

/** The messages under the server's keys. What only publishing needs is left to `missingForPublish`. */
export function fieldErrors({ fullName, phone, email }: ProfileFormValues): Record<string, string> {
  const messages: Record<string, string> = {}
  if (fullName.trim() === '') messages.full_name = 'نام و نام خانوادگی را وارد کنید'
  if (phone.trim() !== '' && !isValidMobile(phone)) messages.phone = 'شماره موبایل معتبر نیست'
  if (email.trim() !== '' && !isValidEmail(email)) messages.email = 'ایمیل معتبر نیست'
  return messages
}

const EMAIL = /^(?!\.)(?!.*\.\.)[a-z0-9_'+\-.]*[a-z0-9_+-]@([a-z0-9][a-z0-9-]*\.)+[a-z]{2,}$/

export function isValidEmail(text: string): boolean {
  return EMAIL.test(text.trim().toLowerCase())
}

/** An empty text clears its member on the server. */
export function toProfileUpdate(values: ProfileFormValues): json.JsonObject {
  return {
    full_name: values.fullName.trim(),
    headline: values.headline.trim(),
    agency_name: values.agencyName.trim(),
    city: values.city.trim(),
    phone: normalizeMobile(values.phone),
    email: values.email.trim(),
    bio: values.bio.trim(),
    avatar_url: values.avatarUrl.trim(),
    intro_video_url: values.introVideoUrl.trim(),
    neighborhoods: cleanNeighborhoods(values.neighborhoods),
  }
}

export function toPublishUpdate(values: ProfileFormValues, isPublished: boolean): json.JsonObject {
  return { ...toProfileUpdate(values), is_published: isPublished }
}

const NEEDED_FOR_PUBLISH = [
  ['fullName', 'نام و نام خانوادگی'],
  ['city', 'شهر'],
  ['headline', 'عنوان یک‌خطی'],
  ['bio', 'معرفی کوتاه'],
] as const

/** The labels of the empty fields that a public page needs. */
export function missingForPublish(values: ProfileFormValues): string[] {
  return NEEDED_FOR_PUBLISH.filter(([field]) => values[field].trim() === '').map(([, label]) => label)
}
