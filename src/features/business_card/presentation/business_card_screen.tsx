import { type AgentProfile, agentProfileProvider } from '~/core/account/agent_profile'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { FeatureLockNotice } from '~/core/plan/feature_lock'
import { featureAllowed } from '~/core/plan/plan_access'
import { WebPanelNotice } from '~/core/routing/web_panel_notice'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZSection } from '~/design_system/content/z_section'
import { ZLoadedPage } from '~/design_system/page/z_loaded_page'
import { ZNotice } from '~/design_system/states/z_notice'
import { PageAddress } from '~/features/website/exports'
import { useNavigator } from '~/platform/navigation/page'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconEdit from '~icons/ic/outline-edit'
import IconHidden from '~icons/ic/outline-visibility-off'
import { CardFace } from './card_face'
import { QrSection } from './qr_section'

export function BusinessCardScreen() {
  const container = useContainer()
  const { value, error, isLoading } = useProvider(agentProfileProvider)
  const failure = error ?? (value === null ? 'پروفایل شما دریافت نشد.' : undefined)
  return (
    <ZLoadedPage
      title="کارت ویزیت آنلاین"
      intro="مشخصات تماس شما، با کیوآر و لینکی برای فرستادن به مشتری."
      fallback="/more"
      value={value ?? undefined}
      error={isLoading ? undefined : failure}
      onReload={() => container.reload(agentProfileProvider)}
      skeleton={<CardFace headline="مشاور خرید و فروش ملک" agencyName="نام آژانس" phone="09120000000" />}
    >
      {profile => <Content profile={profile} />}
    </ZLoadedPage>
  )
}

function Content({ profile }: { profile: AgentProfile }) {
  const nav = useNavigator()
  const isAllowed = useProvider(entitlementsProvider, ({ value }) => featureAllowed(value, 'businessCard'))
  const { slug, isPublished } = profile
  return (
    <>
      {!isAllowed && <FeatureLockNotice feature="businessCard" />}
      <CardFace {...profile} />
      {!slug && <ZNotice text="لینک و کیوآر کارت پس از ذخیرهٔ نام در پروفایل ساخته می‌شود." />}
      {slug && isAllowed && (
        <>
          {!isPublished && (
            <ZNotice
              tone="warning"
              icon={IconHidden}
              text="صفحهٔ عمومی شما منتشر نشده است؛ تا آن را منتشر نکنید، مشتری با لینک و کیوآر صفحهٔ غیرفعال می‌بیند."
              action={
                <ZButton label="انتشار صفحهٔ عمومی" variant="outline" size="sm" onPressed={() => nav.push('/website')} />
              }
            />
          )}
          <QrSection />
          <ZSection title="لینک کارت" variant="boxed">
            <PageAddress slug={slug} />
          </ZSection>
        </>
      )}
      <ZButton
        label={slug ? 'ویرایش پروفایل' : 'تکمیل پروفایل'}
        icon={IconEdit}
        variant={slug ? 'outline' : 'primary'}
        expand
        onPressed={() => nav.push('/onboarding')}
      />
      <WebPanelNotice text="قالب کارت، شعار و آدرس دفتر را در پنل وب تنظیم کنید." path="/business-card" />
    </>
  )
}
