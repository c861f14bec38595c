import { errorMessage } from '~/core/network/api_error'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZCard } from '~/design_system/content/z_card'
import { useLeaveGuard } from '~/design_system/overlays/use_leave_guard'
import { ZFormBottomBar, ZFormContent, ZFormPageScaffold } from '~/design_system/page/z_form_page_scaffold'
import IconError from '~icons/ic/round-error-outline'
import { PasswordCard } from './password_card'
import { SessionsCard } from './sessions_card'
import { useAccountSecurity } from './use_account_security'

export function AccountSecurityScreen() {
  const security = useAccountSecurity()
  const { work, isBusy, reason, statusError } = security
  const hasInput = Object.values(security.texts).some(text => text !== '')
  const label = security.hasPassword ? 'تغییر رمز عبور' : 'ساخت رمز عبور'

  const leave = useLeaveGuard({
    isDirty: hasInput,
    isSaving: isBusy,
    question: { body: 'اگر خارج شوید، رمزی که نوشته‌اید پاک می‌شود.' },
  })

  return (
    <ZFormPageScaffold
      title="امنیت حساب"
      intro="با ساخت رمز عبور، ورودهای بعدی بدون مصرف پیامک انجام می‌شود."
      onBack={leave}
      dirty={false}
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
    <ZCard borderColor="border-destructive" className="flex flex-col gap-3">
      <p role="alert" className="flex gap-2 text-destructive">
        <IconError className="h-lh" />
        {`دریافت وضعیت رمز عبور ناموفق بود: ${errorMessage(error)}`}
      </p>
      <ZButton label="تلاش دوباره" variant="outline" size="lg" expand onPressed={onRetry} />
    </ZCard>
  )
}
