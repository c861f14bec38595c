import { ZButton } from '~/design_system/buttons/z_button'
import { ZVirtualRows } from '~/design_system/page/z_virtual_rows'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconFilterOff from '~icons/ic/outline-filter-alt-off'
import IconGrid from '~icons/ic/outline-grid-view'
import IconVideos from '~icons/ic/outline-video-library'
import { videoJobsProvider } from '../../data/video_jobs_controller'
import { ContentJob } from '../../domain/video_models'
import { ofKind } from '../../domain/video_templates'
import type { LibraryActions } from '../library_actions'
import { VideoJobCard } from './video_job_card'

const SAMPLE = { id: 'sample', kind: 'tip', status: 'done', video_url: '/sample.mp4' }
const CARD_HEIGHT_PX = 196

export function JobList({ actions, filter }: { actions: LibraryActions; filter: string }) {
  const container = useContainer()
  const { value: jobs, isLoading, error } = useProvider(videoJobsProvider)
  const { library } = actions
  if (!jobs) {
    if (!isLoading) return <ZErrorState error={error} onRetry={() => container.invalidate(videoJobsProvider)} />
    const sample = <VideoJobCard job={ContentJob.fromJson(SAMPLE)} actions={actions} />
    return (
      <ZSkeleton>
        {sample}
        {sample}
        {sample}
      </ZSkeleton>
    )
  }
  if (jobs.length === 0) {
    const showTemplates = () => library.selectTab('templates')
    return (
      <ZEmptyState
        icon={IconVideos}
        title="هنوز ویدیویی نساخته‌اید."
        message="برای شروع یک قالب انتخاب کنید."
        action={<ZButton label="مشاهده قالب‌ها" icon={IconGrid} variant="outline" onPressed={showTemplates} />}
      />
    )
  }
  const shown = ofKind(jobs, filter)
  if (shown.length === 0) {
    return (
      <ZEmptyState
        icon={IconFilterOff}
        title="ویدیویی از این نوع ندارید."
        message="فیلتر را بردارید یا از همین نوع ویدیو بسازید."
        action={<ZButton label="نمایش همه" variant="outline" onPressed={library.clearFilter} />}
      />
    )
  }
  return (
    <ZVirtualRows items={shown} rowHeight={CARD_HEIGHT_PX}>
      {job => <VideoJobCard key={job.id} job={job} actions={actions} />}
    </ZVirtualRows>
  )
}
