import { notifications } from '~/platform/background/notifications'
import type { PushMessage } from './push_message'

export type PushPermission = 'granted' | 'denied'

/** Calls back until the returned function is called. */
export type Stream<T> = (listener: (value: T) => void) => () => void

/** All that the app does with the messaging service. */
export interface PushGateway {
  /** Never asks the agent. */
  permission(): Promise<PushPermission>
  requestPermission(): Promise<PushPermission>
  /** Never asks the agent either. */
  getToken(): Promise<string | null>
  readonly onTokenRefresh: Stream<string>
  /** Messages that come while the app is in the foreground. */
  readonly onMessage: Stream<PushMessage>
  /** Taps on the service's own notifications while the app is open. */
  readonly onMessageOpenedApp: Stream<PushMessage>
  /** The tap on one of them that started the app. */
  getInitialMessage(): Promise<PushMessage | null>
}

const silent = () => () => {}

export class NoopPushGateway implements PushGateway {
  readonly onTokenRefresh: Stream<string> = silent
  readonly onMessage: Stream<PushMessage> = silent
  readonly onMessageOpenedApp: Stream<PushMessage> = silent

  /** Nothing is left to ask her for: a yes that leads nowhere would stand as her no in the next release. */
  async permission(): Promise<PushPermission> {
    return 'granted'
  }
  async requestPermission(): Promise<PushPermission> {
    return 'denied'
  }
  async getToken(): Promise<string | null> {
    return null
  }
  async getInitialMessage(): Promise<PushMessage | null> {
    return null
  }
}

/** What the working gateways share: the permission is the browser's. */
export abstract class BrowserPushGateway extends NoopPushGateway {
  override async permission(): Promise<PushPermission> {
    return notifications.isGranted() ? 'granted' : 'denied'
  }

  override async requestPermission(): Promise<PushPermission> {
    return (await notifications.request()) ? 'granted' : 'denied'
  }

  /** Unlike a phone, a browser gives no token before the permission. */
  override async getToken(): Promise<string | null> {
    return notifications.isGranted() ? this.connect() : null
  }

  /** Gives the token, and begins to hear messages. */
  protected abstract connect(): Promise<string>
}
