import * as json from '~/core/network/json'

/** The reply of every successful sign-in. */
export const TokenPair = json.model({
  accessToken: json.text,
  refreshToken: json.text,
  expiresIn: json.int.or(0),
  /** The account was made by this sign-in. */
  isNew: json.bool.orNull,
})
export type TokenPair = json.Type<typeof TokenPair>

/** Both times are in seconds. */
export const OtpChallenge = json.model({ expiresIn: json.int.or(120), resendAfter: json.int.or(60) })
export type OtpChallenge = json.Type<typeof OtpChallenge>

/** Any `acceptedAt` counts as an acceptance, an empty one too. */
export const TermsAcceptance = json.model({ version: json.text.or(''), acceptedAt: json.text.orNull })
export type TermsAcceptance = json.Type<typeof TermsAcceptance>

export const SignupGift = json.model({
  planId: json.text.or(''),
  expiresAt: json.text,
  welcomePending: json.bool.or(false),
})
export type SignupGift = json.Type<typeof SignupGift>

export type TermsStatus = 'unknown' | 'loading' | 'required' | 'accepted' | 'error'
