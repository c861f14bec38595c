/** Messages between the app's open tabs. A tab does not hear its own. */
export interface TabChannel<T> {
  post(message: T): void
  listen(listener: (message: T) => void): void
}

export function openTabChannel<T>(name: string): TabChannel<T> {
  const channel = new BroadcastChannel(name)
  return {
    post: message => channel.postMessage(message),
    listen: listener => channel.addEventListener('message', ({ data }) => listener(data)),
  }
}
