import type { SocialAccount } from '~/features/social_accounts/exports'

export interface InstagramConnectionState {
  readonly connected: boolean
  readonly expired: boolean
}

/** Only the first Instagram account counts. */
export function instagramConnection(accounts: readonly SocialAccount[]): InstagramConnectionState {
  const status = accounts.find(({ platform }) => platform === 'instagram')?.status
  return { connected: status === 'connected', expired: status === 'expired' }
}
