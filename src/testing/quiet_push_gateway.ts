import { NoopPushGateway, type PushPermission } from '~/core/push/push_gateway'

/** What tests have unless they ask for another: no pre-prompt, no token, no message. */
export class QuietPushGateway extends NoopPushGateway {
  override async permission(): Promise<PushPermission> {
    return 'granted'
  }
}
