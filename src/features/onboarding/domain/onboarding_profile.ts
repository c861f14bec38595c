import * as json from '~/core/network/json'

/** A neighbourhood that the agent works in. The market feed has an unrelated type of this name. */
export const Neighborhood = json.model({ name: json.text, description: json.text.orNull })
export type Neighborhood = json.Type<typeof Neighborhood>

/** The agent's profile as the setup wizard edits it. */
export const OnboardingProfile = json.model({
  id: json.text,
  slug: json.text.orNull,
  fullName: json.text.or(''),
  headline: json.text.orNull,
  agencyName: json.text.orNull,
  city: json.text.or(''),
  neighborhoods: json.list(Neighborhood).or([]),
  phone: json.text.orNull,
  email: json.text.orNull,
  bio: json.text.orNull,
  avatarUrl: json.text.orNull,
  introVideoUrl: json.text.orNull,
  isPublished: json.bool.or(false),
})
export type OnboardingProfile = json.Type<typeof OnboardingProfile>
