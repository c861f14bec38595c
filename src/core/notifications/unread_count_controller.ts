import { AsyncNotifier, asyncNotifierProvider, loaded, type Ref } from '~/platform/providers/container'
import { sessionStatusProvider } from '../session/session_status'
import { notificationsApiProvider } from './notifications_api'

/** The server's count of unread notifications, behind the badges of the shell and the More screen. */
export class UnreadNotificationCount extends AsyncNotifier<number> {
  build(ref: Ref) {
    if (ref.watch(sessionStatusProvider) !== 'authenticated') return 0
    // A badge has no room for a failure, and the next poll asks again.
    return ref
      .watch(notificationsApiProvider)
      .unreadCount(ref.signal)
      .catch(() => 0)
  }

  async refresh(): Promise<void> {
    const { ref } = this
    if (ref.read(sessionStatusProvider) !== 'authenticated') return
    try {
      const count = await ref.read(notificationsApiProvider).unreadCount(ref.signal)
      if (!ref.signal.aborted) this.setLocal(count)
    } catch {
      // The last count stays until the next poll.
    }
  }

  setLocal(count: number): void {
    this.state = loaded(Math.max(0, count))
  }

  decrement(): void {
    this.setLocal((this.state.value ?? 0) - 1)
  }
}

export const unreadNotificationCountProvider = asyncNotifierProvider(() => new UnreadNotificationCount())
