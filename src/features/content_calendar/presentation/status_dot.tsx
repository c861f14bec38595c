import { cx } from '~/design_system/cx'
import { POST_STATUSES } from '../domain/calendar_view_model'
import type { PostStatus } from '../domain/content_models'

const COLORS: Record<PostStatus, string> = {
  draft: 'bg-muted-foreground',
  scheduled: 'bg-primary',
  published: 'bg-success-500',
  skipped: 'border-[1.2px] border-muted-foreground',
  failed: 'bg-destructive',
  unknown: 'bg-muted-foreground',
}

const LEGEND = ['scheduled', 'published', 'draft', 'failed', 'skipped'] as const

export function StatusDot({ status, size = 'size-2' }: { status: PostStatus; size?: string }) {
  return <span className={cx('shrink-0 rounded-full', size, COLORS[status])} />
}

export function CalendarLegend({ className }: { className?: string }) {
  return (
    <ul className={cx('flex flex-wrap gap-x-3 gap-y-1 text-body-small', className)}>
      {LEGEND.map(status => (
        <li key={status} className="flex items-center gap-1.5">
          <StatusDot status={status} />
          {POST_STATUSES[status].label}
        </li>
      ))}
    </ul>
  )
}
