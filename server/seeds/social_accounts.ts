import { perAccount } from './account'

/** As "/social/accounts" sends them. */
export const socialAccountsOf = perAccount(({ persona }): { platform: string; status: string }[] => {
  const platforms = persona === 'newcomer' ? [] : ['telegram', 'bale']
  return platforms.map(platform => ({ platform, status: 'connected' }))
})
