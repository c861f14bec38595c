import type { Plugin } from 'vite'

/** A service worker cannot fetch code on demand, so the Firebase SDK is left out of a build that has no use for it. */
export function optionalFirebase(): Plugin {
  let isConfigured = false
  return {
    name: 'optional-firebase',
    configResolved({ env }) {
      isConfigured = Boolean(env.VITE_FIREBASE_APP_ID)
    },
    load: id => (!isConfigured && id.endsWith('/firebase.worker.ts') ? 'export function startFirebase() {}' : null),
  }
}
