import { useState } from 'react'
import { tryFormatJalaliDateTime } from '~/core/utils/date_time'
import { toPersianDigits } from '~/core/utils/number'
import { ChipRow } from '~/design_system/choices/chip_row'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { zEntrance } from '~/design_system/motion/z_entrance'
import { showZPage, ZModalPageScaffold } from '~/design_system/page/z_modal_page'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useNavigator } from '~/platform/navigation/page'
import { futureProvider } from '~/platform/providers/container'
import { useContainer, useProvider } from '~/platform/providers/react'
import { usePoll } from '~/platform/state/poll'
import IconSms from '~icons/ic/outline-sms'
import { contactsRepositoryProvider } from '../../data/contacts_repository'
import { ContactMessageRecord } from '../../domain/message_models'
import { MessageDetail } from './message_detail'
import { REVIEW_TAGS, reviewTag } from './review_tags'

const REFRESH_MS = 15_000
const LAST_ENTRANCE_STEP = 8
const LIST = 'grid grid-cols-1 gap-2 px-4 pt-2 pb-5'

const SAMPLE = ContactMessageRecord.fromJson({
  message: 'متن نمونهٔ پیامک برای نمایش اسکلتون',
  recipients: 12,
  created_at: '2026-01-01T10:00:00',
})

const messagesProvider = futureProvider(ref => ref.watch(contactsRepositoryProvider).messages(ref.signal), {
  autoDispose: true,
})

export function ContactMessageHistory() {
  const container = useContainer()
  const [review, setReview] = useState('')
  const refresh = () => container.reload(messagesProvider)
  usePoll(() => container.invalidateIdle(messagesProvider), { everyMs: REFRESH_MS, during: 'open' })

  return (
    <ZModalPageScaffold
      title="سوابق پیامک‌ها"
      subtitle="آخرین ۱۰۰ درخواست · ارسال تنها پس از تأیید ادمین"
      onRefresh={refresh}
    >
      <ChipRow className="px-4">
        {['', ...REVIEW_TAGS.keys()].map(value => (
          <ZChip
            key={value}
            label={value ? reviewTag(value).label : 'همه'}
            selected={value === review}
            testId={`review-${value || 'all'}`}
            onSelected={() => setReview(value)}
          />
        ))}
      </ChipRow>
      <Records review={review} refresh={refresh} />
    </ZModalPageScaffold>
  )
}

function Records({ review, refresh }: { review: string; refresh: () => Promise<unknown> }) {
  const nav = useNavigator()
  const { value, error } = useProvider(messagesProvider)
  if (error !== undefined) return <ZErrorState title="سوابق پیامک دریافت نشد" error={error} onRetry={refresh} />
  if (!value) {
    return (
      <ZSkeleton className={LIST}>
        {[1, 2, 3, 4].map(number => (
          <RecordCard key={number} record={SAMPLE} />
        ))}
      </ZSkeleton>
    )
  }

  async function open(record: ContactMessageRecord) {
    await showZPage(nav, () => <MessageDetail record={record} />)
    await refresh()
  }

  const records = value.filter(record => !review || record.reviewStatus === review)
  if (records.length === 0) return review ? NONE_OF_THIS_STATUS : NONE_YET
  return (
    <ul className={LIST}>
      {records.map((record, index) => (
        <li key={record.requestId || index} {...zEntrance(Math.min(index, LAST_ENTRANCE_STEP))}>
          <RecordCard record={record} onTap={() => open(record)} />
        </li>
      ))}
    </ul>
  )
}

const NONE_OF_THIS_STATUS = (
  <ZEmptyState icon={IconSms} title="درخواستی با این وضعیت نیست" message="وضعیت دیگری را انتخاب کنید." />
)

const NONE_YET = (
  <ZEmptyState
    icon={IconSms}
    title="هنوز پیامکی ارسال نکرده‌اید"
    message="از فهرست مخاطبان چند نفر را انتخاب کنید و «ارسال پیامک» را بزنید."
  />
)

function RecordCard({ record, onTap }: { record: ContactMessageRecord; onTap?: () => void }) {
  return (
    <ZCard onTap={onTap}>
      <ZWrittenLine text={record.message || 'متن پیام قدیمی ثبت نشده است'} className="line-clamp-2" />
      <p className="mt-2 flex flex-wrap items-center gap-x-3 gap-y-1 text-body-small">
        <ZBadge {...reviewTag(record.reviewStatus)} />
        <span>{toPersianDigits(record.recipients)} مخاطب</span>
        <span>{tryFormatJalaliDateTime(record.createdAt)}</span>
      </p>
    </ZCard>
  )
}
