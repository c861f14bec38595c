import { ZBadge } from '~/design_system/content/z_badge'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { useIsLargeText } from '~/design_system/theme/use_is_large_text'
import { POST_STATUSES } from '~/features/content_calendar/exports'
import IconCalendarNote from '~icons/ic/outline-event-note'
import IconPhotos from '~icons/ic/outline-photo-library'
import IconVideo from '~icons/ic/outline-videocam'
import type { OverviewPost } from '../domain/overview_data'
import { dayAndHour, HomeRow, HomeSection, IconSquare, SectionLink } from './home_section'

export function UpcomingPostsCard({ posts }: { posts: readonly OverviewPost[] }) {
  return (
    <HomeSection
      icon={IconCalendarNote}
      title="پست‌های در راه"
      badge={<ZBadge label="به‌زودی" tone="brand" />}
      subtitle="پست‌های زمان‌بندی‌شدهٔ فعلی؛ تولید و زمان‌بندی خودکار محتوا در نسخه‌های آینده فعال می‌شود"
      trailing={<SectionLink location="/content-calendar" label="همهٔ پست‌ها" />}
    >
      {posts.length === 0 ? (
        <p className="text-muted-foreground">هنوز پستی زمان‌بندی نشده است.</p>
      ) : (
        <ul className="-my-2 divide-y">
          {posts.map(post => (
            <PostRow key={post.id} post={post} />
          ))}
        </ul>
      )}
    </HomeSection>
  )
}

function PostRow({ post }: { post: OverviewPost }) {
  const isLargeText = useIsLargeText()
  const badge = (
    <ZShrinkToFit className={isLargeText ? undefined : 'max-w-1/3!'}>
      <ZBadge {...POST_STATUSES[post.status]} />
    </ZShrinkToFit>
  )
  return (
    <li>
      <HomeRow location="/content-calendar">
        <IconSquare icon={post.mediaKind === 'video' ? IconVideo : IconPhotos} />
        <span className="grid min-w-0 flex-1 grid-cols-1 gap-0.5">
          <ZWrittenLine as="span" text={post.title} className="line-clamp-2 text-title-small" />
          <span className="text-balance text-body-small">{dayAndHour(post.scheduledAt)}</span>
          {isLargeText && badge}
        </span>
        {!isLargeText && badge}
      </HomeRow>
    </li>
  )
}
