import { formatJalaliWithWeekday, formatTime } from '~/core/utils/date_time'
import { tryParseIsoDate } from '~/core/utils/iso_date'
import { toPersianDigits } from '~/core/utils/number'
import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZMenu, type ZMenuItem } from '~/design_system/overlays/z_menu'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import type { ZIcon } from '~/design_system/z_icon'
import { POST_STATUSES, PostThumb, ScheduledPost } from '~/features/content_calendar/exports'
import IconEdit from '~icons/ic/outline-edit'
import IconEvent from '~icons/ic/outline-event'
import IconMedia from '~icons/ic/outline-photo-library'
import IconCopy from '~icons/ic/round-content-copy'
import IconDelete from '~icons/ic/round-delete-outline'
import IconMore from '~icons/ic/round-more-vert'
import { channelTitles } from '../../domain/post_channels'
import { FILTER_LABELS, type PostCardAction, postListBucket, shownTitle } from '../../domain/post_list'
import { primaryPreview } from '../../domain/post_readiness'
import { useMediaAddress } from '../use_media_address'

const MENU: ZMenuItem<PostCardAction>[] = [
  { value: 'edit', label: 'ویرایش', icon: IconEdit },
  { value: 'copy', label: 'کپی گرفتن از پست', icon: IconCopy },
  { value: 'delete', label: 'حذف', icon: IconDelete, destructive: true },
]

interface PostListCardProps {
  post: ScheduledPost
  isBusy: boolean
  onAction: ZAction<[action: PostCardAction]>
}

export function PostListCard({ post, isBusy, onAction }: PostListCardProps) {
  const act = isBusy ? null : onAction
  const preview = primaryPreview(post.media)
  const picture = useMediaAddress(preview?.isVideo ? null : preview?.url)
  const moment = tryParseIsoDate(post.scheduledAt)
  return (
    <ZCard
      aria-busy={isBusy}
      padding="p-0"
      testId={`post-${post.id}`}
      className={cx('relative', isBusy && 'opacity-60')}
    >
      <ZPressable
        container
        optional
        onTap={act && (() => act('edit'))}
        pressedScale={0.98}
        className="flex items-start gap-3 rounded-lg p-3 pe-13"
      >
        <PostThumb url={picture} isVideo={preview?.isVideo ?? false} />
        <div className="flex min-w-0 flex-1 flex-col gap-2">
          <ZWrittenLine text={shownTitle(post)} className="-mb-0.5 line-clamp-2 text-title-small" />
          <ZBadge label={FILTER_LABELS[postListBucket(post.status)]} tone={POST_STATUSES[post.status].tone} />
          <Detail
            icon={IconEvent}
            text={moment ? `${formatJalaliWithWeekday(moment)}، ${formatTime(moment)}` : 'زمان انتشار تعیین نشده'}
          />
          <div className="flex flex-wrap gap-1 text-body-small">
            {post.channels.length === 0 && 'بدون کانال'}
            {channelTitles(post.channels).map((title, index) => (
              <ZBadge key={index} label={title} />
            ))}
          </div>
          {post.media.length > 0 && <Detail icon={IconMedia} text={`${toPersianDigits(post.media.length)} رسانه`} />}
        </div>
      </ZPressable>
      <ZMenu
        tooltip="گزینه‌های پست"
        semanticLabel={`گزینه‌های «${shownTitle(post)}»`}
        items={MENU}
        enabled={Boolean(act)}
        onSelected={action => act?.(action)}
        className="z-icon-button absolute end-0.5 top-0.5 disabled:opacity-40"
      >
        <IconMore />
      </ZMenu>
    </ZCard>
  )
}

function Detail({ icon: Icon, text }: { icon: ZIcon; text: string }) {
  return (
    <p className="flex items-center gap-1.5 text-body-small">
      <Icon className="size-3.75" />
      {text}
    </p>
  )
}

const SAMPLE = ScheduledPost.fromJson({ title: 'عنوان پست نمونه برای نمایش', status: 'draft', channels: ['telegram'] })

export function PostListSkeleton() {
  return (
    <ZSkeleton testId="posts-loading" className="flex flex-col gap-3">
      {[0, 1, 2].map(index => (
        <PostListCard key={index} post={SAMPLE} isBusy={false} onAction={null} />
      ))}
    </ZSkeleton>
  )
}
