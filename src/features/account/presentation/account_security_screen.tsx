import { errorMessage } from '~/core/network/api_error'
import { leaveFormPage } from '~/design_system/buttons/z_back_button'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZCard } from '~/design_system/content/z_card'
import { confirmDiscard } from '~/design_system/overlays/use_leave_guard'
import { ZFormBottomBar, ZFormContent, ZFormPageScaffold } from '~/design_system/page/z_form_page_scaffold'
import { usePage } from '~/platform/navigation/page'
import IconError from '~icons/ic/round-error-outline'
import { PasswordCard } from './password_card'
import { SessionsCard } from './sessions_card'
import { useAccountSecurity } from './use_account_security'

export function AccountSecurityScreen() {
  const page = usePage()
  const security = useAccountSecurity()
  const { work, isBusy, reason, statusError } = security
  const hasInput = Object.values(security.texts).some(text => text !== '')
  const label = security.hasPassword ? 'تغییر رمز عبور' : 'ساخت رمز عبور'

  async function leave() {
    if (isBusy) return
    const body = 'اگر خارج شوید، رمزی که نوشته‌اید پاک می‌شود.'
    if (!hasInput || (await confirmDiscard(page.nav, { body }))) leaveFormPage(page)
  }

  return (
    <ZFormPageScaffold
      title="امنیت حساب"
      intro="با ساخت رمز عبور، ورودهای بعدی بدون مصرف پیامک انجام می‌شود."
      onBack={leave}
      dirty={hasInput || isBusy}
      onRefresh={security.refresh}
      bottomBar={
        <ZFormBottomBar>
          {reason && <p className="text-center text-body-small">{reason}</p>}
          <ZButton
            size="lg"
            expand
            label={work === 'saving' ? 'در حال ذخیره…' : label}
            loading={work === 'saving'}
            onPressed={reason || work === 'loggingOut' ? null : security.controller.save}
          />
        </ZFormBottomBar>
      }
    >
      <ZFormContent className="flex flex-col gap-3">
        {statusError !== undefined && <LoadError error={statusError} onRetry={security.refresh} />}
        <PasswordCard label={label} security={security} />
        <SessionsCard security={security} />
      </ZFormContent>
    </ZFormPageScaffold>
  )
}

function LoadError({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  return (
    <ZCard borderColor="border-destructive">
      <p role="alert" className="flex gap-2 text-destructive">
        <IconError className="h-lh" />
        {`دریافت وضعیت رمز عبور ناموفق بود: ${errorMessage(error)}`}
      </p>
      <ZButton label="تلاش دوباره" variant="outline" size="lg" expand onPressed={onRetry} className="mt-3" />
    </ZCard>
  )
}
