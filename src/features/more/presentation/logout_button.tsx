import { useState } from 'react'
import { errorMessage } from '~/core/network/api_error'
import { logout } from '~/core/session/logout'
import { ZButton } from '~/design_system/buttons/z_button'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { ZToast } from '~/design_system/overlays/z_toast'
import { useNavigator } from '~/platform/navigation/page'
import { useContainer } from '~/platform/providers/react'
import IconLogout from '~icons/ic/round-logout'

export function LogoutButton() {
  const nav = useNavigator()
  const container = useContainer()
  // The app calls the server first, which can take a while on a bad line.
  const [isLeaving, setIsLeaving] = useState(false)

  async function confirmLogout() {
    const isConfirmed = await showZConfirm(nav, {
      icon: IconLogout,
      title: 'از حساب خارج می‌شوید؟',
      body: 'فقط همین دستگاه خارج می‌شود؛ نشست‌های دیگر شما باز می‌مانند.',
      confirmLabel: 'خروج',
      destructive: true,
      size: 'lg',
    })
    if (!isConfirmed) return
    setIsLeaving(true)
    await logout(container).catch(error => ZToast.error(errorMessage(error)))
    setIsLeaving(false)
  }

  return (
    <ZButton
      label="خروج از حساب"
      icon={IconLogout}
      variant="outline"
      size="lg"
      expand
      loading={isLeaving}
      onPressed={confirmLogout}
    />
  )
}
