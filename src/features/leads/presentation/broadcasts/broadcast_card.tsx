import { memo } from 'react'
import { tryFormatJalaliDateTime } from '~/core/utils/date_time'
import { toPersianDigits } from '~/core/utils/number'
import { ZBadge, type ZBadgeProps } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZAnimatedHeight } from '~/design_system/motion/z_animated_height'
import { ZProgressBar } from '~/design_system/states/z_progress_bar'
import IconHouse from '~icons/ic/outline-home'
import IconMedia from '~icons/ic/outline-perm-media'
import IconDone from '~icons/ic/round-check-circle-outline'
import IconUnknown from '~icons/ic/round-help-outline'
import IconClock from '~icons/ic/round-schedule'
import type { InboxBroadcast } from '../../domain/leads_models'
import { PlatformTags } from '../parts/platform_marks'

const MAX_SHORT_LENGTH = 90

const STATUS_TAGS: Record<InboxBroadcast['status'], ZBadgeProps> = {
  queued: { label: 'در صف ارسال', tone: 'warning', icon: IconClock },
  done: { label: 'ارسال پایان یافت', tone: 'success', icon: IconDone },
  unknown: { label: 'وضعیت نامشخص', icon: IconUnknown },
}

interface BroadcastCardProps {
  broadcast: InboxBroadcast
  isExpanded: boolean
  onExpand: (id: string, isExpanded: boolean) => void
}

export const BroadcastCard = memo(function BroadcastCard({ broadcast, isExpanded, onExpand }: BroadcastCardProps) {
  const { id, message, status, listingTitle, mediaUrls, totalCount, sentCount, failedCount } = broadcast
  const time = tryFormatJalaliDateTime(broadcast.createdAt)
  const isLong = message.length > MAX_SHORT_LENGTH || message.split('\n').length > 2
  return (
    <ZCard
      onTap={isLong ? () => onExpand(id, !isExpanded) : null}
      aria-expanded={isLong ? isExpanded : undefined}
      padding="p-3"
      className="flex flex-col gap-2"
      testId={`broadcast-card-${id}`}
    >
      <div className="flex flex-wrap items-center justify-between gap-x-2">
        <ZBadge {...STATUS_TAGS[status]} />
        {time && <p className="text-body-small">{time}</p>}
      </div>
      <ZAnimatedHeight contentKey={String(isExpanded)}>
        <ZWrittenLine
          text={message}
          className={cx('wrap-anywhere whitespace-pre-wrap', isLong && !isExpanded && 'line-clamp-3')}
        />
      </ZAnimatedHeight>
      {isLong && (
        <p className="-mt-1 text-label-medium text-primary">{isExpanded ? 'نمایش کمتر' : 'نمایش کامل پیام'}</p>
      )}
      <div className="flex flex-wrap gap-1">
        <PlatformTags platforms={broadcast.platforms} />
        {listingTitle && <ZBadge label={listingTitle} icon={IconHouse} />}
        {mediaUrls.length > 0 && <ZBadge label={`${toPersianDigits(mediaUrls.length)} رسانهٔ همراه`} icon={IconMedia} />}
      </div>
      <div className="mt-1 grid grid-cols-3 rounded-md bg-muted py-2 text-center">
        <CountCell label="کل" value={totalCount} />
        <CountCell label="موفق" value={sentCount} />
        <CountCell label="ناموفق" value={failedCount} isDanger={failedCount > 0} />
      </div>
      {status === 'queued' && totalCount > 0 && (
        <ZProgressBar value={(sentCount + failedCount) / totalCount} semanticLabel={STATUS_TAGS.queued.label} />
      )}
    </ZCard>
  )
})

function CountCell({ label, value, isDanger }: { label: string; value: number; isDanger?: boolean }) {
  return (
    <div>
      <p className={cx('text-title-small', isDanger && 'text-destructive')}>{toPersianDigits(value)}</p>
      <p className="text-body-small">{label}</p>
    </div>
  )
}
