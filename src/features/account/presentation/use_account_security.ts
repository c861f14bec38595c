import { useContainer, useProvider } from '~/platform/providers/react'
import { useController, useStore } from '~/platform/state/store'
import { passwordStatusProvider } from '../data/security_api'
import { disabledReason } from '../domain/security_validation'
import { SecurityController } from './security_controller'

export type AccountSecurity = ReturnType<typeof useAccountSecurity>

/** What the security page shows: its form, joined with what the server says of the password. */
export function useAccountSecurity() {
  const container = useContainer()
  const status = useProvider(passwordStatusProvider)
  const controller = useController(() => new SecurityController(container))
  const state = useStore(controller)
  const { hasPassword } = controller
  const isBusy = state.work !== 'none'
  const statusError = hasPassword === null && !status.isLoading ? status.error : undefined
  return {
    ...state,
    controller,
    isBusy,
    hasPassword,
    isStatusLoading: hasPassword === null && status.isLoading,
    statusError,
    reason: isBusy ? null : disabledReason(hasPassword, state.texts, statusError !== undefined),
    refresh: () => container.reload(passwordStatusProvider),
  }
}
