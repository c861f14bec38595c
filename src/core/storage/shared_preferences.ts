import { type Provider, provider } from '~/platform/providers/container'
import type { Preferences } from '~/platform/storage/preferences'

/** Small texts that the device keeps. `main.tsx` and the tests set the value when they make the container. */
export const sharedPreferencesProvider: Provider<Preferences> = provider(() => {
  throw new Error('sharedPreferencesProvider در bootstrap override شود')
})
