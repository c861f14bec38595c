import { useEffect, useRef, useState } from 'react'
import { actionableMessage, errorMessage } from '~/core/network/api_error'
import { FieldErrors } from '~/core/network/field_errors'
import { endLocalSession } from '~/core/session/logout'
import { sessionStoreProvider } from '~/core/session/session_store'
import { ZToast } from '~/design_system/overlays/z_toast'
import { useContainer, useProvider } from '~/platform/providers/react'
import { passwordStatusProvider, securityApiProvider } from '../data/security_api'
import { disabledReason, type PasswordTexts, passwordSubmitDisabled } from '../domain/security_validation'

const NOTHING_TYPED: PasswordTexts = { current: '', password: '', repetition: '' }

export type AccountSecurity = ReturnType<typeof useAccountSecurity>

/** The state of the security page and its two calls, which exclude each other. */
export function useAccountSecurity() {
  const container = useContainer()
  const status = useProvider(passwordStatusProvider)
  const [errors] = useState(() => new FieldErrors())
  const [texts, setTexts] = useState(NOTHING_TYPED)
  const [work, setWork] = useState<'none' | 'saving' | 'loggingOut'>('none')
  const [hasSaved, setHasSaved] = useState(false)
  const [logoutError, setLogoutError] = useState<string | null>(null)
  const isShown = useRef(false)
  useEffect(() => {
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])

  const hasPassword = hasSaved || (status.value?.hasPassword ?? null)
  const isBusy = work !== 'none'
  const statusError = hasPassword === null && !status.isLoading ? status.error : undefined

  async function save() {
    if (isBusy || passwordSubmitDisabled(hasPassword, texts)) return
    setWork('saving')
    errors.clear()
    try {
      await container.read(securityApiProvider).setPassword(texts.current, texts.password)
      if (!isShown.current) return
      setTexts(NOTHING_TYPED)
      setHasSaved(true)
      ZToast.success(
        hasPassword ? 'رمز عبور تغییر کرد' : 'رمز عبور ساخته شد؛ از ورود بعدی می‌توانید بدون پیامک وارد شوید',
      )
      container.invalidate(passwordStatusProvider)
    } catch (error) {
      const shownFields = hasPassword ? ['current_password', 'new_password'] : ['new_password']
      if (isShown.current && !errors.apply(error, shownFields)) ZToast.error(actionableMessage(error))
    } finally {
      setWork('none')
    }
  }

  async function logoutEverywhere() {
    if (isBusy || !isShown.current) return
    const store = container.read(sessionStoreProvider)
    const { signIn } = store
    setWork('loggingOut')
    setLogoutError(null)
    try {
      await container.read(securityApiProvider).logoutEverywhere()
      // Also when the page has gone meanwhile: the tokens are dead. Only a newer sign-in is left alone.
      if (store.signIn === signIn) await endLocalSession(container)
    } catch (error) {
      setLogoutError(errorMessage(error))
    } finally {
      setWork('none')
    }
  }

  return {
    texts,
    errors,
    work,
    isBusy,
    hasPassword,
    isStatusLoading: hasPassword === null && status.isLoading,
    statusError,
    logoutError,
    reason: isBusy ? null : disabledReason(hasPassword, texts, statusError !== undefined),
    type: (change: Partial<PasswordTexts>) => setTexts(typed => ({ ...typed, ...change })),
    // A failure shows as `statusError`.
    refresh: () => container.refresh(passwordStatusProvider).catch(() => null),
    clearLogoutError: () => setLogoutError(null),
    save,
    logoutEverywhere,
  }
}
