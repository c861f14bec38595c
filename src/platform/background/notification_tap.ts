// What the service worker, which alone hears a tap on a notification, hands to the page.
import { ObjectStore } from '../storage/object_store'

/** "remote": the messaging service showed it, while the app was away. "local": the app did. */
export type TapSource = 'remote' | 'local'

/** Posted to an open page. */
export interface NotificationTap {
  type: 'notification-tap'
  source: TapSource
  payload: string
}

/** With no page open, the payload waits here under its source for the page that the worker opens. */
export const launchTaps = new ObjectStore('launch-taps')
