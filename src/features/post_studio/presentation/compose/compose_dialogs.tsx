import { ZButton } from '~/design_system/buttons/z_button'
import { showZDialog, ZDialogCard } from '~/design_system/overlays/z_dialog'
import { showZMenuSheet } from '~/design_system/overlays/z_menu_sheet'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import IconCamera from '~icons/ic/outline-photo-camera'
import IconPhotos from '~icons/ic/outline-photo-library'
import IconVideos from '~icons/ic/outline-video-library'
import IconVideoCamera from '~icons/ic/outline-videocam'
import IconSparkle from '~icons/ic/round-auto-awesome'
import type { PostForm } from '../../domain/post_form'
import { PostSummary } from './post_summary'

const UPLOAD_SOURCES = [
  { label: 'عکس از گالری', icon: IconPhotos, kind: 'image', source: 'gallery' },
  { label: 'عکس با دوربین', icon: IconCamera, kind: 'image', source: 'camera' },
  { label: 'ویدیو از گالری', icon: IconVideos, kind: 'video', source: 'gallery' },
  { label: 'ویدیو با دوربین', icon: IconVideoCamera, kind: 'video', source: 'camera' },
] as const

export async function showUploadSourceSheet(nav: Navigator) {
  const index = await showZMenuSheet(nav, {
    title: 'آپلود عکس یا ویدیو',
    subtitle: 'عکس‌ها و ویدیوها روی گوشی آماده می‌شوند و سپس بارگذاری می‌شوند.',
    items: UPLOAD_SOURCES.map(({ label, icon, kind }, value) => ({
      value,
      label,
      icon,
      subtitle: kind === 'video' ? 'حداکثر ۱ دقیقه' : undefined,
    })),
  })
  return index === undefined ? undefined : UPLOAD_SOURCES[index]
}

export async function showCaptionSuggestionDialog(nav: Navigator, text: string): Promise<boolean> {
  const answer = await showZDialog<boolean>(nav, close => (
    <ZDialogCard
      icon={IconSparkle}
      title="پیشنهاد متن با هوش مصنوعی"
      body="متن بازنویسی‌شده را بررسی کنید. فقط پس از تأیید شما جایگزین کپشن فعلی می‌شود."
      content={
        <section
          aria-label="متن پیشنهادی هوش مصنوعی"
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
          tabIndex={0}
          className="scroller max-h-65 shrink-0 select-text whitespace-pre-line rounded-md border bg-surface-subtle p-3"
        >
          {text}
        </section>
      }
      actions={
        <>
          <ZButton label="تأیید و جایگزینی کپشن" onPressed={() => close(true)} />
          <ZButton label="انصراف" variant="ghost" onPressed={() => close(false)} />
        </>
      }
    />
  ))
  return answer === true
}

export function showPostPreviewSheet(nav: Navigator, form: PostForm) {
  return showZSheet(nav, () => <PostSummary form={form} className="px-4 pt-1 pb-5" />, {
    title: 'پیش‌نمایش پست',
    subtitle: 'نتیجه عکس، متن و کانال‌های انتخاب‌شده را بررسی کنید.',
  })
}
