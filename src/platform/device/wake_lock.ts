import { lifecycle } from './lifecycle'

export const wakeLock = {
  /** Keeps the screen on until the returned function is called. Where the phone refuses, the screen dims as usual. */
  hold(): () => void {
    const request = () => navigator.wakeLock?.request('screen').catch(() => null)
    let held = request()
    const release = () => void held?.then(lock => lock?.release())
    // The browser takes the lock away whenever the app is hidden.
    const unsubscribe = lifecycle.subscribe(state => {
      release()
      if (state === 'resumed') held = request()
    })
    return () => {
      unsubscribe()
      release()
    }
  },
}
