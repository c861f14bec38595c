import { memo } from 'react'
import { copyText } from '~/core/utils/clipboard'
import { toPersianDigits } from '~/core/utils/number'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { ZToast } from '~/design_system/overlays/z_toast'
import IconPlace from '~icons/ic/outline-location-on'
import IconCopy from '~icons/ic/round-content-copy'
import type { Listing } from '../../domain/listing_models'
import { type Figure, listingSummary } from '../../domain/listing_summary'

export const CardDetails = memo(function CardDetails({ listing }: { listing: Listing }) {
  const { type, location, registeredOn, price, secondPrice, figures, tags } = listingSummary(listing)
  return (
    <>
      <div className="flex flex-col gap-1">
        <ZWrittenLine as="h2" text={listing.title} className="line-clamp-2 font-bold text-title-medium" />
        {(type || registeredOn) && (
          <p className="flex justify-between gap-2 text-body-small">
            <span className="truncate">{type}</span>
            {registeredOn && <span className="shrink-0">ثبت: {registeredOn}</span>}
          </p>
        )}
        <div className="flex items-center gap-1 text-muted-foreground">
          <IconPlace className="size-4" />
          <span className="flex-1 truncate">{location}</span>
          {listing.genericCode && <CodeChip code={listing.genericCode} />}
        </div>
      </div>
      <div className="flex flex-wrap justify-between gap-x-3 gap-y-1">
        <Price {...price} className="font-bold text-primary" />
        {secondPrice && <Price {...secondPrice} className="text-title-small" />}
      </div>
      {figures.length > 0 && <StatsStrip figures={figures} />}
      {tags.length > 0 && (
        <div className="flex flex-wrap gap-2">
          {[...new Set(tags)].map(tag => (
            <ZBadge key={tag} label={tag} />
          ))}
        </div>
      )}
    </>
  )
})

function CodeChip({ code }: { code: string }) {
  async function copy() {
    if (await copyText(code)) ZToast.success('کد فایل کپی شد', 'listing-code-copied')
    else ZToast.error('کپی انجام نشد')
  }
  return (
    <ZPressable
      onTap={copy}
      semanticLabel={`کپی کد فایل ${toPersianDigits(code)}`}
      className="-my-2.5 shrink-0 rounded-sm py-2.5 ps-2"
    >
      <span className="flex min-h-7 items-center gap-1 rounded-sm bg-muted px-2 text-label-medium">
        <span dir="ltr">{toPersianDigits(code)}</span>
        <IconCopy className="size-3.5" />
      </span>
    </ZPressable>
  )
}

function Price({ label, value, className }: Figure & { className: string }) {
  return (
    <p className="text-title-medium">
      <span className="block text-label-small">{label}</span>
      <span className={className}>{value}</span>
    </p>
  )
}

function StatsStrip({ figures }: { figures: readonly Figure[] }) {
  return (
    <div className="grid auto-cols-fr grid-flow-col divide-x rounded-md bg-muted py-2 text-center">
      {figures.map(({ label, value }) => (
        <p key={label} className="min-w-0 px-1 font-bold text-title-small">
          {value}
          <span className="block text-label-small">{label}</span>
        </p>
      ))}
    </div>
  )
}
