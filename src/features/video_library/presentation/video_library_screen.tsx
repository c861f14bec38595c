import { useMemo, useRef } from 'react'
import { PlanLockNotice } from '~/core/plan/plan_lock_notice'
import { sessionOwnerProvider } from '~/core/session/session_owner'
import { toPersianDigits } from '~/core/utils/number'
import { ZPinnedTabs } from '~/design_system/choices/z_pinned_tabs'
import { useModal } from '~/design_system/overlays/use_modal'
import { ZPageScaffold } from '~/design_system/page/z_page_scaffold'
import { useContainer, useProvider } from '~/platform/providers/react'
import { usePoll } from '~/platform/state/poll'
import { useController, useStore } from '~/platform/state/store'
import { videoJobsProvider } from '../data/video_jobs_controller'
import { isActive } from '../domain/video_models'
import { ofKind, videoTemplates } from '../domain/video_templates'
import { JobList } from './jobs/job_list'
import { LibraryActions } from './library_actions'
import { LibraryController } from './library_controller'
import { VideoTemplateCard } from './templates/video_template_card'
import { VideoFilterBar } from './video_filters'
import { QuoteErrorNotice, useVideoLock } from './video_parts'

const IDLE_POLL_MS = 15_000
const ACTIVE_POLL_MS = 3000

export function VideoLibraryScreen() {
  return <Library key={useProvider(sessionOwnerProvider)} />
}

function Library() {
  const container = useContainer()
  const showModal = useModal()
  const library = useController(() => new LibraryController(container))
  const page = useRef<HTMLDivElement>(null)
  const actions = useMemo(
    () => new LibraryActions(library, container, showModal, page),
    [library, container, showModal],
  )
  const { tab, filter } = useStore(library, ({ tab, filter }) => ({ tab, filter }))
  const activeCount = useProvider(videoJobsProvider, ({ value }) => value?.filter(isActive).length ?? 0)
  const lock = useVideoLock()
  usePoll(library.poll, { everyMs: activeCount > 0 ? ACTIVE_POLL_MS : IDLE_POLL_MS, ticksOnResume: true })
  return (
    <ZPageScaffold
      title="کتابخانه ویدیو"
      intro="قالب‌های آماده که با برند و لحن شما پر می‌شوند."
      fallback="/more"
      onRefresh={library.refresh}
      scrollRef={page}
    >
      <div className="flex flex-col gap-3 px-4 not-empty:pt-3 not-empty:pb-2">
        {lock && <PlanLockNotice text={lock} actionLabel="مشاهده‌ی پلن‌ها" isOutlined />}
        <QuoteErrorNotice />
      </div>
      <ZPinnedTabs
        items={[
          { id: 'templates', label: 'قالب‌ها', testId: 'video-tab-templates' },
          {
            id: 'jobs',
            label: 'ویدیوهای من',
            badge: activeCount > 0 ? toPersianDigits(activeCount) : null,
            badgeTone: 'brand',
            testId: 'video-tab-jobs',
          },
        ]}
        selected={tab}
        onChanged={library.selectTab}
        expand
      >
        <VideoFilterBar {...{ actions, tab, filter, activeCount }} />
        {/* The cards' own layers stay beneath the pinned tabs. */}
        <div className="isolate px-4 pb-3">
          {tab === 'jobs' ? (
            <JobList actions={actions} filter={filter} />
          ) : (
            ofKind(videoTemplates, filter).map(template => (
              <VideoTemplateCard key={template.kind} template={template} actions={actions} />
            ))
          )}
        </div>
      </ZPinnedTabs>
    </ZPageScaffold>
  )
}
