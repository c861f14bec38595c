import { tryFormatJalaliDateTime } from '~/core/utils/date_time'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import IconTag from '~icons/ic/outline-sell'
import IconCheck from '~icons/ic/round-check-circle-outline'
import IconClock from '~icons/ic/round-schedule'
import { isAnswered, SupportTicket, ticketSectionLabel } from '../domain/support_ticket'

export function TicketCard({ ticket, onTap }: { ticket: SupportTicket; onTap?: () => void }) {
  return (
    <ZCard onTap={onTap} testId={`ticket-card-${ticket.id}`} className="flex flex-col gap-2">
      <TicketStatus ticket={ticket} />
      <div>
        <ZWrittenLine text={ticket.title} className="font-bold text-title-small" />
        {ticket.description && (
          <ZWrittenLine text={ticket.description} className="mt-1 line-clamp-3 text-muted-foreground leading-[1.6]" />
        )}
      </div>
      <TicketSection ticket={ticket} />
    </ZCard>
  )
}

/** Shows whether a ticket is answered, and when it was written. */
export function TicketStatus({ ticket }: { ticket: SupportTicket }) {
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
      {isAnswered(ticket) ? (
        <ZBadge label="پاسخ داده شد" tone="success" icon={IconCheck} />
      ) : (
        <ZBadge label="در انتظار پاسخ" tone="warning" icon={IconClock} />
      )}
      <TicketTime text={ticket.createdAt} />
    </div>
  )
}

/** A time that cannot be read is left out. */
export function TicketTime({ text }: { text: string | null }) {
  const time = tryFormatJalaliDateTime(text)
  return time && <p className="text-body-small">{time}</p>
}

export function TicketSection({ ticket }: { ticket: SupportTicket }) {
  const label = ticketSectionLabel(ticket)
  if (!label) return null
  return (
    <p className="flex gap-1 text-body-small">
      <IconTag className="h-lh w-3.5" />
      <bdi className="min-w-0">{label}</bdi>
    </p>
  )
}

const sampleTicket = (index: number) =>
  SupportTicket.fromJson({
    id: `sample${index}`,
    title: 'عنوان تیکت پشتیبانی',
    description: 'شرح کوتاه مشکل که در حال بارگذاری است',
    section: '/leads',
    created_at: '2026-01-01T00:00:00Z',
  })

export function TicketsSkeleton({ count, testId = 'tickets-skeleton' }: { count: number; testId?: string }) {
  return (
    <ZSkeleton testId={testId} className="flex flex-col gap-3">
      {Array.from({ length: count }, (_, index) => (
        <TicketCard key={index} ticket={sampleTicket(index)} />
      ))}
    </ZSkeleton>
  )
}
