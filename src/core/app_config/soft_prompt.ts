import { ModalPriority, modalQueueProvider } from '~/design_system/overlays/modal_queue'
import { type Container, provider } from '~/platform/providers/container'
import type { Preferences } from '~/platform/storage/preferences'
import { sharedPreferencesProvider } from '../storage/shared_preferences'
import type { AppConfigStatus } from './app_config_api'
import { decideUpdate } from './update_decision'

const KEY = 'app_config.soft_prompted_version'

/** The version for which the optional update was last offered. */
export class SoftPromptStore {
  readonly #preferences: Preferences

  constructor(preferences: Preferences) {
    this.#preferences = preferences
  }

  get version(): string | null {
    return this.#preferences.get(KEY)
  }

  record(version: string): Promise<void> {
    return this.#preferences.set(KEY, version)
  }
}

export const softPromptedVersionProvider = provider(ref => new SoftPromptStore(ref.watch(sharedPreferencesProvider)))

export async function offerSoftUpdate(container: Container, status: AppConfigStatus | null | undefined): Promise<void> {
  const store = container.read(softPromptedVersionProvider)
  const decision = decideUpdate(status, { promptedVersion: store.version })
  if (decision.kind !== 'soft') return
  // Loads the dialog's code before the dialog joins the queue, where a slow download would hold up all the others.
  const dialog = await import('./soft_update_dialog').catch(() => null)
  if (!dialog) return
  store.record(decision.version).catch(() => {
    // On a full disk the same version is offered once more.
  })
  container
    .read(modalQueueProvider)
    .enqueueForAnyone('app-update-soft', nav => dialog.showSoftUpdateDialog(nav, decision), ModalPriority.appUpdateSoft)
}
