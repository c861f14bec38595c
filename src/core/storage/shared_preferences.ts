import { type Provider, provider } from '~/platform/providers/container'
import type { Preferences } from '~/platform/storage/preferences'

export const sharedPreferencesProvider: Provider<Preferences> = provider(() => {
  throw new Error('sharedPreferencesProvider در bootstrap override شود')
})
