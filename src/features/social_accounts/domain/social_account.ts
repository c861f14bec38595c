import * as json from '~/core/network/json'

/** A channel that the agent has connected. */
export const SocialAccount = json.model({
  platform: json.text.or('unknown'),
  /** "connected" or "expired", among others. */
  status: json.text.or('unavailable'),
})
export type SocialAccount = json.Type<typeof SocialAccount>
