import type { FirebaseOptions } from 'firebase/app'
import { Emitter } from '~/platform/emitter'
import { launchMessageOf, tapsOf } from './local_notifier'
import { BrowserPushGateway } from './push_gateway'
import { type PushMessage, pushMessageFromRemote } from './push_message'

/**
 * Firebase Cloud Messaging. Its SDK is fetched only for a signed-in agent who has given the permission.
 * On the web it announces no new tokens: the worker renews them, and the sync of the next resume finds the change.
 */
export class FirebasePushGateway extends BrowserPushGateway {
  readonly #options: FirebaseOptions
  readonly #messages = new Emitter<PushMessage>()
  override readonly onMessage = this.#messages.subscribe
  override readonly onMessageOpenedApp = tapsOf('remote')

  constructor(options: FirebaseOptions) {
    super()
    this.#options = options
  }

  override getInitialMessage(): Promise<PushMessage | null> {
    return launchMessageOf('remote')
  }

  protected async connect(): Promise<string> {
    const { connectFirebase } = await import('./firebase_client')
    return connectFirebase(this.#options, message => this.#messages.emit(pushMessageFromRemote(message)))
  }
}
