import { entitlementsProvider } from '~/core/plan/entitlements'
import { featureLockMessage, writeLockMessage } from '~/core/plan/plan_access'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZNotice } from '~/design_system/states/z_notice'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconLock from '~icons/ic/outline-lock'
import IconSparkle from '~icons/ic/round-auto-awesome'

export function CalendarLockNotice() {
  const nav = useNavigator()
  const entitlements = useProvider(entitlementsProvider).value
  const featureLock = featureLockMessage(entitlements, 'socialPublish')
  const text = featureLock ?? writeLockMessage(entitlements)
  if (text === null) return null
  return (
    <ZNotice
      tone="warning"
      icon={IconLock}
      title={featureLock === null ? 'فقط مشاهده' : 'تقویم محتوا در پلن شما باز نیست'}
      text={text}
      action={<ZButton label="مشاهده‌ی پلن‌ها" variant="outline" size="sm" onPressed={() => nav.push('/billing')} />}
    />
  )
}

export function CalendarAutomationTeaser() {
  return (
    <ZCard color="bg-surface-subtle" className="flex gap-3">
      <span className="grid size-10 shrink-0 place-items-center rounded-md bg-accent text-accent-foreground">
        <IconSparkle />
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <h2 className="text-title-small">تولید و ارسال خودکار محتوا با هوش مصنوعی</h2>
          <ZBadge label="به‌زودی" tone="brand" />
        </div>
        <p className="mt-1 text-body-small">
          در نسخه‌های آینده می‌توانید محتوا را با هوش مصنوعی تولید و به‌صورت خودکار ارسال کنید: موضوع‌ها، زمان‌بندی، لحن،
          منابع، هشتگ و بارگذاری.
        </p>
      </div>
    </ZCard>
  )
}
