import { toPersianDigits } from '~/core/utils/number'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import { cx } from '~/design_system/cx'
import IconImage from '~icons/ic/outline-image'
import IconPlay from '~icons/ic/outline-play-circle'
import IconEye from '~icons/ic/outline-visibility'
import IconCheck from '~icons/ic/round-check'
import IconCircle from '~icons/ic/round-radio-button-unchecked'
import { postChannelOptions } from '../../domain/post_channels'
import type { PostForm } from '../../domain/post_form'
import { draftOf } from '../../domain/post_form'
import { type PreviewMedia, postReadiness, primaryPreview, type Readiness } from '../../domain/post_readiness'
import { useMediaAddress } from '../use_media_address'

interface PostSummaryProps {
  form: PostForm
  className: string
}

export function PostSummary({ form, className }: PostSummaryProps) {
  const caption = form.caption.trim()
  const channels = postChannelOptions.filter(({ id }) => form.channels.includes(id))
  return (
    <div className={cx('flex flex-col gap-3', className)}>
      <ZCard padding="p-3" className="flex items-start gap-3">
        <Thumbnail preview={primaryPreview(form.media)} />
        <div className="min-w-0 flex-1">
          <ZWrittenLine text={form.title.trim() || 'عنوان پست'} className="line-clamp-2 text-title-small" />
          <ZWrittenLine
            text={caption || 'کپشن پست اینجا نمایش داده می‌شود.'}
            className={cx('mt-1 line-clamp-5 whitespace-pre-line text-body-small', caption && 'text-foreground')}
          />
          <div className="mt-2 flex flex-wrap gap-1 empty:hidden">
            {channels.map(({ id, label }) => (
              <ZBadge key={id} label={label} />
            ))}
          </div>
        </div>
      </ZCard>
      <Checklist {...postReadiness(draftOf(form))} />
    </div>
  )
}

function Thumbnail({ preview }: { preview: PreviewMedia | null }) {
  const address = useMediaAddress(preview?.url)
  const box = 'aspect-4/5 w-26 shrink-0 rounded-md'
  if (preview && !preview.isVideo) return <ZNetworkImage url={address} className={box} />
  return (
    <div
      className={cx(
        box,
        'max-text-scale-130 flex flex-col items-center justify-center gap-1 p-2',
        preview ? 'bg-gray-950' : 'bg-muted',
      )}
    >
      {preview ? (
        <IconPlay className="size-8 text-gray-0" />
      ) : (
        <>
          <IconImage className="size-7 text-muted-foreground" />
          <p className="text-center text-body-small">هنوز رسانه‌ای اضافه نشده</p>
        </>
      )}
    </div>
  )
}

function Checklist({ items, doneCount, requiredCount }: Readiness) {
  return (
    <ZCard>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h2 className="text-title-small">آمادگی انتشار</h2>
        <ZBadge
          label={toPersianDigits(`${doneCount} از ${requiredCount} الزامی`)}
          tone={doneCount === requiredCount ? 'success' : 'warning'}
        />
      </div>
      <ul className="mt-3 flex flex-col gap-2">
        {items.map(({ label, done, required }, index) => (
          <li key={index} className="flex items-center gap-2">
            <span
              role="img"
              aria-label={done ? 'انجام شده' : 'انجام نشده'}
              className={cx(
                'grid size-5.5 shrink-0 place-items-center rounded-full transition-colors',
                done ? 'bg-accent text-accent-foreground' : 'bg-muted text-muted-foreground',
              )}
            >
              {done ? <IconCheck className="size-3.5" /> : <IconCircle className="size-3.5" />}
            </span>
            <span className={cx('min-w-0', !done && 'text-muted-foreground')}>{label}</span>
            {!required && <span className="text-body-small">اختیاری</span>}
          </li>
        ))}
      </ul>
    </ZCard>
  )
}

export function PreviewLaunchRow({ title, onOpen }: { title: string; onOpen: () => void }) {
  return (
    <ZCard onTap={onOpen} padding="p-3" className="max-text-scale-130 flex items-center gap-3">
      <span className="grid size-10 shrink-0 place-items-center rounded-md bg-muted">
        <IconEye />
      </span>
      <div className="min-w-0 flex-1">
        <p className="text-title-small">پیش‌نمایش پست</p>
        <ZWrittenLine
          text={title.trim() || 'با افزودن عکس و متن، نتیجه را اینجا ببینید'}
          className="truncate text-body-small"
        />
      </div>
      <span className="-ms-1 text-label-large text-primary">مشاهده</span>
    </ZCard>
  )
}
