import { useEffect, useRef } from 'react'
import { percentText } from '~/core/utils/number'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { ZProgressBar } from '~/design_system/states/z_progress_bar'
import { motion, ZMotion } from '~/design_system/theme/z_motion'
import IconInfo from '~icons/ic/outline-info'
import IconMedia from '~icons/ic/outline-photo-library'
import { ComposeSection, FieldProblem, type StepProps } from './compose_section'
import { PendingTile, PostMediaGallery } from './post_media_gallery'
import { PostToolGrid } from './post_tool_grid'

const UPLOADING = 'در حال بارگذاری رسانه…'

export function ComposeMediaStep({ media, state, isEditable }: StepProps) {
  const { form, pending, problems } = state
  const { uploads } = media
  const running = pending.find(one => one.status === 'uploading')
  const canChange = isEditable && !running
  const runningTile = useRef<HTMLLIElement>(null)
  // Below a tall gallery it begins under the screen's edge.
  useEffect(() => {
    if (running?.id === undefined) return
    const timer = setTimeout(() => scrollIntoSight(runningTile.current), motion(ZMotion.slowMs))
    return () => clearTimeout(timer)
  }, [running?.id])

  return (
    <ComposeSection
      title="رسانهٔ پست"
      icon={IconMedia}
      subtitle="گام ۱ از ۳ — عکس و ویدیو را بسازید یا آپلود کنید (اختیاری)"
    >
      {form.media.length + pending.length > 0 && (
        <PostMediaGallery
          media={form.media}
          onRemove={canChange ? media.remove : null}
          onCover={canChange ? media.editCover : null}
        >
          {pending.map(one => (
            <PendingTile
              key={one.id}
              ref={one === running ? runningTile : undefined}
              media={one}
              onRetry={canChange ? () => uploads.retry(one) : null}
              onRemove={isEditable ? () => uploads.remove(one) : null}
            />
          ))}
        </PostMediaGallery>
      )}
      <div>
        <PostToolGrid isUploading={running !== undefined} onTool={canChange ? media.openTool : null} />
        <p className="mt-3 text-body-small">
          حداکثر ۱۵ عکس و دو ویدیوی حداکثر ۱ دقیقه‌ای. عکس‌های بزرگ‌تر از ۲ مگابایت خودکار روی گوشی برای آپلود آماده
          می‌شوند.
        </p>
        <div data-problem="media" className="-mb-3 pb-3">
          <ZCollapse open={running !== undefined} className="pt-3">
            {running && <UploadProgress progress={running.progress} />}
          </ZCollapse>
          <ZCollapse open={problems.media !== undefined} className="pt-3">
            <FieldProblem message={problems.media} />
          </ZCollapse>
        </div>
        {form.media.length + pending.length === 0 && (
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
