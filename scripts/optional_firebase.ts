import type { Plugin } from 'vite'

/** Leaves the Firebase SDK out of a build without Firebase settings: a service worker cannot fetch code on demand. */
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
