import { useReducer } from 'react'
import { actionableMessage } from '~/core/network/api_error'
import { serverNow } from '~/core/network/server_clock'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { canWrite, featureLockMessage, writeLockMessage } from '~/core/plan/plan_access'
import type { JalaliDate } from '~/core/utils/jalali_calendar'
import { ZButton } from '~/design_system/buttons/z_button'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { ZToast } from '~/design_system/overlays/z_toast'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZNotice } from '~/design_system/states/z_notice'
import { usePage } from '~/platform/navigation/page'
import { useContainer, useProvider } from '~/platform/providers/react'
import { useLifetime } from '~/platform/state/latest'
import { usePoll } from '~/platform/state/poll'
import IconEvent from '~icons/ic/outline-event'
import IconLock from '~icons/ic/outline-lock'
import IconAdd from '~icons/ic/round-add'
import IconDelete from '~icons/ic/round-delete-outline'
import { calendarProvider, postStatusChangesProvider } from '../data/calendar_controller'
import { APPROVAL_HINT, groupPostsByDay, postCountLabel, quotedTitle } from '../domain/calendar_view_model'
import { postStudioHref, type ScheduledPost } from '../domain/content_models'
import { DayPostCard } from './day_post_card'

const CLOCK_TICK_MS = 30_000

/** The content of a day's sheet. `month` is the one whose grid showed the day. */
export function DayPosts({ month, day }: { month: JalaliDate; day: JalaliDate }) {
  const container = useContainer()
  const lifetime = useLifetime()
  const { nav, pop } = usePage()
  const posts = useProvider(calendarProvider(month), ({ value }) => groupPostsByDay(value ?? [])(day))
  const busyIds = useProvider(postStatusChangesProvider)
  const entitlements = useProvider(entitlementsProvider).value
  const lockText = writeLockMessage(entitlements) ?? featureLockMessage(entitlements, 'socialPublish')
  // A draft's time may pass while the sheet is open.
  const [, redraw] = useReducer(count => count + 1, 0)
  usePoll(() => redraw(), { everyMs: CLOCK_TICK_MS, ticksOnResume: true })

  async function change(post: ScheduledPost, status: 'scheduled' | 'skipped') {
    if (!canWrite(container.read(entitlementsProvider).value, 'socialPublish')) return
    const { signal } = lifetime
    try {
      const isDone = await container.read(postStatusChangesProvider.notifier).changeStatus(post, status)
      if (isDone && !signal.aborted) ZToast.success(status === 'scheduled' ? 'پست تأیید شد.' : 'پست حذف شد.')
    } catch (error) {
      ZToast.error(actionableMessage(error))
    }
  }

  async function confirmDelete(post: ScheduledPost) {
    const isConfirmed = await showZConfirm(nav, {
      icon: IconDelete,
      title: `حذف ${quotedTitle(post.title)}؟`,
      body: 'این پست دیگر زمان‌بندی یا منتشر نخواهد شد؛ اگر پیش‌تر منتشر شده بود، از سایت عمومی هم پنهان می‌شود. این کار قابل بازگشت نیست.',
      confirmLabel: 'بله، حذف کن',
      cancelVariant: 'outline',
      destructive: true,
    })
    if (isConfirmed) await change(post, 'skipped')
  }

  function open(location: string) {
    pop()
    void nav.push(location)
  }

  return (
    <div className="flex flex-col gap-3 px-5 pb-6">
      {lockText !== null && <ZNotice tone="warning" icon={IconLock} text={lockText} />}
      {posts.length === 0 ? (
        <ZEmptyState
          icon={IconEvent}
          title="برای این روز محتوایی برنامه‌ریزی نشده است."
          message="پست‌ساز با همین تاریخ باز می‌شود."
          action={
            <ZButton
              label="افزودن محتوا"
              icon={IconAdd}
              onPressed={lockText === null ? () => open(postStudioHref(day)) : null}
            />
          }
        />
      ) : (
        <p className="px-1 text-body-small">{`${postCountLabel(posts.length)} · ${APPROVAL_HINT}`}</p>
      )}
      {posts.map(post => (
        <DayPostCard
          key={post.id}
          post={post}
          now={new Date(serverNow())}
          isWritable={lockText === null}
          isBusy={busyIds.includes(post.id)}
          onApprove={() => change(post, 'scheduled')}
          onEdit={() => open(`/post-studio?postId=${encodeURIComponent(post.id)}`)}
          onDelete={() => confirmDelete(post)}
        />
      ))}
    </div>
  )
}
