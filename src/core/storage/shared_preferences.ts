import type { Preferences } from '~/platform/preferences'
import { type Provider, provider } from '~/platform/providers/container'

export const sharedPreferencesProvider: Provider<Preferences> = provider(() => {
  throw new Error('sharedPreferencesProvider در bootstrap override شود')
})
