import { ZButton } from '~/design_system/buttons/z_button'
import { ZBanner } from '~/design_system/states/z_banner'
import IconHidden from '~icons/ic/outline-visibility-off'
import IconGlobe from '~icons/ic/round-public'
import { missingForPublish } from '../../domain/profile_form'
import { PublicPreviewCard } from '../public_preview_card'
import type { StepProps } from './step_props'

export function PublishStep({ wizard, state: { values, profile, isSaving } }: StepProps) {
  const missing = missingForPublish(values)
  return (
    <div>
      <p className="mb-3 text-muted-foreground">
        انتشار یعنی این صفحه برای گوگل و هر بازدیدکننده‌ای باز می‌شود. پیش از کلیک، دقیقاً همین چیزهاست که عمومی می‌شود:
      </p>
      <PublicPreviewCard values={values} slug={profile.slug} />
      <div className="flex flex-col gap-3">
        {missing.length > 0 && (
          <ZBanner tone="warning" message={`برای انتشار این‌ها باید پر شوند: ${missing.join('، ')}`} />
        )}
        {profile.isPublished ? (
          <>
            <p className="text-center text-success-700 text-title-small dark:text-success-500">
              صفحهٔ شما منتشر شده است.
            </p>
            <ZButton
              label="خارج کردن از دسترس"
              variant="outline"
              icon={IconHidden}
              expand
              onPressed={isSaving ? null : () => wizard.publish(false)}
            />
          </>
        ) : (
          <ZButton
            label="انتشار صفحهٔ عمومی"
            size="lg"
            icon={IconGlobe}
            expand
            loading={isSaving}
            onPressed={missing.length > 0 ? null : () => wizard.publish(true)}
          />
        )}
      </div>
    </div>
  )
}
