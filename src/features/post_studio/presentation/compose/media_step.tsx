import { useEffect, useRef } from 'react'
import { percentText } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { ZProgressBar } from '~/design_system/states/z_progress_bar'
import { motion, ZMotion } from '~/design_system/theme/z_motion'
import IconInfo from '~icons/ic/outline-info'
import IconMedia from '~icons/ic/outline-photo-library'
import IconRefresh from '~icons/ic/round-refresh'
import { ComposeSection, FieldProblem, type StepProps } from './compose_section'
import { PendingTile, PostMediaGallery } from './post_media_gallery'
import { PostToolGrid } from './post_tool_grid'

const UPLOADING = 'در حال بارگذاری رسانه…'

export function ComposeMediaStep({ media, state: { form, upload, problems }, isEditable }: StepProps) {
  const isUploading = upload.status === 'running'
  const canChange = isEditable && !isUploading
  const uploadBlock = useRef<HTMLDivElement>(null)
  const pendingTile = useRef<HTMLLIElement>(null)
  // The retry button unfolds under the tools, mostly below the screen's edge.
  useEffect(() => {
    if (upload.status === 'idle') return
    const shown = upload.status === 'running' ? pendingTile : uploadBlock
    const timer = setTimeout(() => scrollIntoSight(shown.current), motion(ZMotion.slowMs))
    return () => clearTimeout(timer)
  }, [upload.status])

  return (
    <ComposeSection
      title="رسانهٔ پست"
      icon={IconMedia}
      subtitle="گام ۱ از ۳ — عکس و ویدیو را بسازید یا آپلود کنید (اختیاری)"
    >
      {(form.media.length > 0 || upload.status !== 'idle') && (
        <PostMediaGallery
          media={form.media}
          onRemove={canChange ? media.remove : null}
          onCover={canChange ? media.editCover : null}
        >
          {upload.status !== 'idle' && (
            <PendingTile ref={pendingTile} progress={isUploading ? upload.progress : null} />
          )}
        </PostMediaGallery>
      )}
      <div>
        <PostToolGrid isUploading={isUploading} onTool={media.openTool} />
        <p className="mt-3 text-body-small">
          حداکثر ۱۵ عکس و دو ویدیوی حداکثر ۱ دقیقه‌ای. عکس‌های بزرگ‌تر از ۲ مگابایت خودکار روی گوشی برای آپلود آماده
          می‌شوند.
        </p>
        <div ref={uploadBlock} data-problem="media" className="-mb-3 pb-3">
          <ZCollapse open={isUploading} className="pt-3">
            {isUploading && <UploadProgress progress={upload.progress} />}
          </ZCollapse>
          <ZCollapse open={upload.status === 'retryable'} className="pt-3">
            <ZButton
              label="تلاش دوباره برای بارگذاری"
              icon={IconRefresh}
              variant="secondary"
              expand
              onPressed={canChange ? media.retryUpload : null}
            />
          </ZCollapse>
          <ZCollapse open={problems.media !== undefined} className="pt-3">
            <FieldProblem message={problems.media} />
          </ZCollapse>
        </div>
        {form.media.length === 0 && !isUploading && (
          <p className="mt-3 flex gap-1.5 text-body-small">
            <IconInfo className="h-lh w-4" />
            رسانه اختیاری است؛ پست متنی در کانال‌هایی که رسانه لازم ندارند منتشر می‌شود.
          </p>
        )}
      </div>
    </ComposeSection>
  )
}

function UploadProgress({ progress }: { progress: number }) {
  return (
    <>
      <p className="mb-2 flex justify-between gap-2 text-label-large">
        {UPLOADING}
        <span>{percentText(progress)}</span>
      </p>
      <ZProgressBar value={progress} height={6} semanticLabel={UPLOADING} />
    </>
  )
}
