import { perAccount } from './account'

/** As "/social/accounts" sends them. */
export const socialAccountsOf = perAccount(({ persona }): { platform: string; status: string }[] => {
  if (persona === 'newcomer') return []
  const telegram = { platform: 'telegram', status: 'connected' }
  if (persona !== 'main') return [telegram]
  return [telegram, { platform: 'bale', status: 'connected' }]
})
