import { showZMenuSheet } from '~/design_system/overlays/z_menu_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import IconArticle from '~icons/ic/outline-article'
import IconWand from '~icons/ic/outline-auto-fix-high'
import type { ContentJob } from '../../domain/video_models'
import { videoKindTitle } from '../../domain/video_templates'

export const hasMenu = (job: ContentJob): boolean => Boolean(job.postId) || job.status === 'done'

export function showVideoJobMenu(nav: Navigator, job: ContentJob, isWritable: boolean) {
  const title = videoKindTitle(job.kind)
  const post = { value: 'post', label: 'مشاهده پست', subtitle: 'باز کردن در استودیوی پست', icon: IconArticle } as const
  const create = {
    value: 'create',
    label: 'ساخت ویدیوی تازه با این قالب',
    subtitle: isWritable ? title : 'نیازمند اشتراک فعال',
    icon: IconWand,
    enabled: isWritable,
  } as const
  const items = [...(job.postId ? [post] : []), ...(job.status === 'done' ? [create] : [])]
  return showZMenuSheet<'post' | 'create'>(nav, { title, items })
}
