import { lifecycle } from '~/platform/device/lifecycle'

/** The agent turns to another app and comes back. */
export function returnToApp(): void {
  lifecycle.report('hidden')
  lifecycle.report('resumed')
}
