import { formatJalaliWithWeekday, todayJalali } from '~/core/utils/date_time'
import { fromJalali, isSameJalaliDate, type JalaliDate, jalaliKey } from '~/core/utils/jalali_calendar'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import IconForward from '~icons/ic/round-chevron-right'
import { POST_STATUSES, type PostsByDay, postCountLabel, postTimeLabel } from '../domain/calendar_view_model'
import type { ScheduledPost } from '../domain/content_models'
import { StatusDot } from './status_dot'

interface CalendarWeekAgendaProps {
  days: readonly JalaliDate[]
  postsOn: PostsByDay
  onOpen: ZAction<[day: JalaliDate]>
}

export function CalendarWeekAgenda({ days, postsOn, onOpen }: CalendarWeekAgendaProps) {
  return (
    <div className="flex flex-col gap-2">
      {days.map(day => (
        <WeekDayCard key={jalaliKey(day)} day={day} posts={postsOn(day)} onTap={onOpen && (() => onOpen(day))} />
      ))}
    </div>
  )
}

function WeekDayCard({ day, posts, onTap }: { day: JalaliDate; posts: readonly ScheduledPost[]; onTap: ZAction }) {
  const isToday = isSameJalaliDate(day, todayJalali())
  return (
    <ZCard
      onTap={onTap}
      padding="p-3"
      borderColor={isToday ? 'border-brand-300' : undefined}
      className="flex flex-col gap-2"
    >
      <div className="flex min-h-6 items-center gap-2">
        <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2">
          <span className="text-title-small">{formatJalaliWithWeekday(fromJalali(day))}</span>
          {isToday && <ZBadge label="امروز" tone="brand" />}
          <span className="ms-auto text-body-small">{postCountLabel(posts.length)}</span>
        </div>
        {onTap && <IconForward className="text-muted-foreground" />}
      </div>
      {posts.map((post, index) => (
        <div key={index} className="flex items-center gap-2">
          <StatusDot status={post.status} />
          <ZWrittenLine
            as="span"
            text={post.title}
            className={cx(
              'line-clamp-2 min-w-0 flex-1',
              post.status === 'skipped' && 'text-muted-foreground line-through',
            )}
          />
          <span className="sr-only">{POST_STATUSES[post.status].label}، ساعت </span>
          <span dir="ltr" className="text-body-small">
            {postTimeLabel(post)}
          </span>
        </div>
      ))}
    </ZCard>
  )
}
