import { appEnvProvider } from '~/core/config/app_env'
import { ZAddress } from '~/design_system/content/z_address'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { useProvider } from '~/platform/providers/react'
import type { ProfileFormValues } from '../domain/profile_form'
import { type PreviewRow, publicPreview } from '../domain/public_preview'

interface PublicPreviewCardProps {
  values: ProfileFormValues
  slug: string | null
  /** False where the page shows the address itself. */
  hasAddress?: boolean
}

/** All that the public page shows, row by row. */
export function PublicPreviewCard({ values, slug, hasAddress = true }: PublicPreviewCardProps) {
  const env = useProvider(appEnvProvider)
  const rows = publicPreview(values, slug, slug => env.agentPage(slug)).filter(({ link }) => hasAddress || !link)
  return (
    <ZCard padding="px-4 py-1" className="mb-3">
      <dl className="divide-y">
        {rows.map(row => (
          <Row key={row.label} row={row} />
        ))}
      </dl>
    </ZCard>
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
          {link ? <ZAddress url={link} /> : value}
        </span>
        {isPublicContact && <ZBadge label="عمومی می‌شود" />}
      </dd>
    </div>
  )
}
