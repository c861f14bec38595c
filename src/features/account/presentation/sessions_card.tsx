import { ZButton } from '~/design_system/buttons/z_button'
import { ZCard } from '~/design_system/content/z_card'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { ZBanner } from '~/design_system/states/z_banner'
import { useNavigator } from '~/platform/navigation/page'
import IconDevices from '~icons/ic/round-devices'
import IconLogout from '~icons/ic/round-logout'
import type { AccountSecurity } from './use_account_security'

export function SessionsCard({ security }: { security: AccountSecurity }) {
  const nav = useNavigator()
  const { work, logoutError } = security

  async function askAndLogOut() {
    const isConfirmed = await showZConfirm(nav, {
      icon: IconLogout,
      title: 'خروج از همهٔ دستگاه‌ها؟',
      body: 'تمام نشست‌ها و دستگاه‌های متصل، از جمله همین دستگاه، خارج می‌شوند. برای ادامه باید دوباره وارد شوید.',
      confirmLabel: 'تأیید خروج از همه‌جا',
      destructive: true,
    })
    if (isConfirmed) await security.controller.logoutEverywhere()
  }

  return (
    <ZCard className="flex flex-col gap-3">
      <div>
        <h2 className="flex items-center gap-2 text-title-medium">
          <IconDevices className="text-primary" />
          نشست‌های حساب
        </h2>
        <p className="mt-1 text-body-small">اگر دستگاهی در اختیار شما نیست، همهٔ نشست‌ها را ببندید.</p>
      </div>
      {logoutError && <ZBanner message={logoutError} onClose={security.controller.clearLogoutError} />}
      <ZButton
        label="خروج از همه‌جا"
        variant="outline"
        size="lg"
        expand
        icon={IconLogout}
        loading={work === 'loggingOut'}
        onPressed={work === 'saving' ? null : askAndLogOut}
      />
    </ZCard>
  )
}
