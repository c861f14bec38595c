import { useState } from 'react'
import { errorMessage } from '~/core/network/api_error'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { tryFormatJalaliDateTime } from '~/core/utils/date_time'
import { toPersianDigits } from '~/core/utils/number'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import { ZRetryLine } from '~/design_system/states/z_retry_notice'
import { useContainer, useProvider } from '~/platform/providers/react'
import { usePoll } from '~/platform/state/poll'
import { useStore } from '~/platform/state/store'
import IconEventNote from '~icons/ic/outline-event-note'
import IconCall from '~icons/ic/round-call'
import IconExpand from '~icons/ic/round-expand-more'
import IconDone from '~icons/ic/round-task-alt'
import { contactFollowUpsProvider, isGranted } from '../../data/contacts_controller'
import { type ContactCallResult, isOverdue } from '../../domain/call_result'
import { BLANK_CONTACT, contactTitle, displayName } from '../../domain/contact_models'
import type { ContactActions, ContactsProps } from './contact_actions'

const REFRESH_MS = 60_000

export function FollowUpsArea({ screen, actions }: ContactsProps) {
  const container = useContainer()
  const { value: followUps = [], error } = useProvider(contactFollowUpsProvider)
  const hasAssistant = useProvider(entitlementsProvider, ({ value }) => isGranted(value, 'callAssistant'))
  const canComplete = !useStore(screen, state => state.isBusy) && hasAssistant
  const [isOpen, setOpen] = useState(false)
  usePoll(() => container.invalidateIdle(contactFollowUpsProvider), { everyMs: REFRESH_MS, during: 'open' })

  const overdue = followUps.filter(isOverdue)
  return (
    <>
      {error !== undefined && (
        <ZRetryLine
          text={`پیگیری‌ها دریافت نشد. ${errorMessage(error)}`}
          onRetry={() => container.invalidate(contactFollowUpsProvider)}
          className="mx-4 mb-3"
        />
      )}
      {followUps.length > 0 && (
        <ZCard
          testId="follow-ups"
          padding="p-0"
          borderColor={overdue.length > 0 ? 'border-danger-500' : undefined}
          className="mx-4 mb-3"
        >
          <Summary
            count={followUps.length}
            overdueCount={overdue.length}
            isOpen={isOpen}
            onToggle={() => setOpen(!isOpen)}
          />
          <ZCollapse open={isOpen}>
            <ul className="divide-y border-t">
              {[...new Set([...overdue, ...followUps])].map(followUp => (
                <FollowUpRow
                  key={followUp.id}
                  {...{ followUp, actions }}
                  onComplete={canComplete ? () => screen.completeFollowUp(followUp) : null}
                />
              ))}
            </ul>
          </ZCollapse>
        </ZCard>
      )}
    </>
  )
}

interface SummaryProps {
  count: number
  overdueCount: number
  isOpen: boolean
  onToggle: () => void
}

function Summary({ count, overdueCount, isOpen, onToggle }: SummaryProps) {
  const isLate = overdueCount > 0
  return (
    <ZPressable
      onTap={onToggle}
      pressedScale={0.99}
      aria-expanded={isOpen}
      className="flex w-full items-center gap-3 rounded-lg px-4 py-3 text-start"
    >
      <IconEventNote className={cx('size-6', isLate ? 'text-destructive' : 'text-primary')} />
      <span className="grid min-w-0 flex-1">
        <span className="text-title-small">پیگیری‌های تماس</span>
        <span className={cx('text-body-small', isLate && 'text-destructive')}>
          {toPersianDigits(isLate ? `${overdueCount} عقب‌افتاده از ${count} پیگیری` : `${count} پیگیری باز`)}
        </span>
      </span>
      <IconExpand className={cx('size-6 text-muted-foreground transition-[rotate]', isOpen && 'rotate-180')} />
    </ZPressable>
  )
}

interface FollowUpRowProps {
  followUp: ContactCallResult
  actions: ContactActions
  onComplete: ZAction
}

function FollowUpRow({ followUp, actions, onComplete }: FollowUpRowProps) {
  const { contactId, contactName, contactPhone, nextAction } = followUp
  const contact = { ...BLANK_CONTACT, id: contactId, firstName: contactName, phone: contactPhone }
  const isLate = isOverdue(followUp)
  return (
    <li data-testid={`follow-up-${followUp.id}`} className="flex items-center py-3 ps-4 pe-2">
      <div className="min-w-0 flex-1 pe-1">
        <ZWrittenLine text={contactTitle(contact)} className="truncate text-title-small" />
        {nextAction && <ZWrittenLine text={nextAction} className="line-clamp-2" />}
        <p className={cx('flex flex-wrap items-center gap-x-2 text-body-small', isLate && 'text-destructive')}>
          {tryFormatJalaliDateTime(followUp.followUpAt) ?? 'بدون موعد'}
          {isLate && <ZBadge tone="danger" label="عقب‌افتاده" />}
        </p>
      </div>
      <ZIconButton
        icon={IconCall}
        variant="accent"
        tooltip={`تماس با ${displayName(contact)}`}
        onPressed={() => actions.call(contact)}
      />
      <ZIconButton icon={IconDone} variant="tonal" tooltip="انجام شد" onPressed={onComplete} />
    </li>
  )
}
