// A build cannot outlive the page. The nearest things to a phone's background service: a screen that stays on, and a
// notification that leads back while the app is hidden.
import { notifications } from '~/platform/background/notifications'
import { lifecycle } from '~/platform/device/lifecycle'
import { wakeLock } from '~/platform/device/wake_lock'

const NOTICE = {
  title: 'در حال ساخت',
  body: 'تا پایان ساخت ویدیو، برنامه را باز نگه دارید.',
  tag: 'video-build',
  smallIcon: '/ic_stat_zolvane.png',
  payload: '',
}

/** Until the returned function is called. */
export function stayAwake(): () => void {
  let isShown = false
  let turn = Promise.resolve()
  const setShown = (shouldShow: boolean) => {
    if (shouldShow === isShown || !notifications.isGranted()) return
    isShown = shouldShow
    // The build goes on without its notification.
    turn = turn.then(() => (shouldShow ? notifications.show(NOTICE) : notifications.close(NOTICE.tag))).catch(() => {})
  }
  const follow = () => setShown(lifecycle.state === 'hidden')
  const release = wakeLock.hold()
  const unsubscribe = lifecycle.subscribe(follow)
  follow()
  return () => {
    unsubscribe()
    release()
    setShown(false)
  }
}
