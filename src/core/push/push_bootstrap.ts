import { notifications } from '~/platform/background/notifications'
import { firebaseOptions } from './firebase_settings'
import { logPushFailure } from './push_log'

/** Whether this run can use Firebase. */
export let firebaseReady = false

/**
 * The start-up hook. It only finds out what this build and this browser can do: the SDK is fetched when it is needed,
 * and the web has no notification channel to make.
 */
export async function initPushServices(): Promise<void> {
  const obstacle = firebaseObstacle()
  firebaseReady = obstacle === null
  if (obstacle) logPushFailure('Firebase بالا نیامد؛ بدون push ادامه می‌دهیم', obstacle)
  if (!notifications.isSupported()) logPushFailure('کانال اعلان ساخته نشد', 'This browser shows no notifications')
}

function firebaseObstacle(): string | null {
  if (!firebaseOptions) return 'This build has no Firebase settings'
  return notifications.isSupported() && 'PushManager' in globalThis ? null : 'This browser has no push service'
}
