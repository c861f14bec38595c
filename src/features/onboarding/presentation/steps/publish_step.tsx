import { appEnvProvider } from '~/core/config/app_env'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { ZBanner } from '~/design_system/states/z_banner'
import { useProvider } from '~/platform/providers/react'
import IconHidden from '~icons/ic/outline-visibility-off'
import IconGlobe from '~icons/ic/round-public'
import { missingForPublish } from '../../domain/profile_form'
import { type PreviewRow, publicPreview } from '../../domain/public_preview'
import type { StepProps } from './step_props'

export function PublishStep({ wizard, state: { values, profile, isSaving } }: StepProps) {
  const env = useProvider(appEnvProvider)
  const missing = missingForPublish(values)
  return (
    <div>
      <p className="mb-3 text-muted-foreground">
        انتشار یعنی این صفحه برای گوگل و هر بازدیدکننده‌ای باز می‌شود. پیش از کلیک، دقیقاً همین چیزهاست که عمومی می‌شود:
      </p>
      <ZCard padding="px-4 py-1" className="mb-3">
        <dl className="divide-y">
          {publicPreview(values, profile.slug, slug => env.agentPage(slug)).map(row => (
            <Row key={row.label} row={row} />
          ))}
        </dl>
      </ZCard>
      {/* The rows are longer than a screen, and the bar beneath offers only the way back. */}
      <div className="sticky -bottom-5 -mx-4 -mb-5 flex flex-col gap-2 border-t bg-surface-subtle px-4 py-3">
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

function Row({ row: { label, value, filled, contact, link } }: { row: PreviewRow }) {
  const isPublicContact = contact && filled
  return (
    <div className="flex items-baseline gap-3 py-2">
      <dt className="w-[6rem] max-w-2/5 shrink-0 text-body-small">{label}</dt>
      <dd className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2 gap-y-1">
        <span
          dir={link || isPublicContact ? 'ltr' : undefined}
          className={cx('wrap-anywhere min-w-0 whitespace-pre-line', !filled && 'text-body-small')}
        >
          {link ? <Address url={link} /> : value}
        </span>
        {isPublicContact && <ZBadge label="عمومی می‌شود" />}
      </dd>
    </div>
  )
}

/** It breaks after a slash, not in the middle of a word. */
function Address({ url }: { url: string }) {
  return url.split(/(?<=[^:/]\/)/).flatMap(part => [part, <wbr key={part} />])
}
