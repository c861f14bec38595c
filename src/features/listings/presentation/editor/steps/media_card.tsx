import { appEnvProvider } from '~/core/config/app_env'
import { mediaPreviewUrl } from '~/core/media/media_preview_url'
import { showVideoDialog } from '~/core/media/video_dialog'
import { toPersianDigits } from '~/core/utils/number'
import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { cx } from '~/design_system/cx'
import { useModal } from '~/design_system/overlays/use_modal'
import type { ZIcon } from '~/design_system/z_icon'
import { useProvider } from '~/platform/providers/react'
import IconVideo from '~icons/ic/outline-videocam'
import IconDown from '~icons/ic/round-arrow-downward'
import IconUp from '~icons/ic/round-arrow-upward'
import IconDelete from '~icons/ic/round-delete-outline'
import IconPlay from '~icons/ic/round-play-arrow'
import IconStar from '~icons/ic/round-star'
import type { ListingMedia } from '../../../domain/listing_models'
import { useEditor } from '../use_editor'

interface MediaCardProps {
  items: readonly ListingMedia[]
  item: ListingMedia
  index: number
  canChange: boolean
}

export function MediaCard({ items, item, index, canChange }: MediaCardProps) {
  const { media } = useEditor()
  const url = mediaPreviewUrl(item.url, useProvider(appEnvProvider).apiBaseUrl)
  const isVideo = item.kind === 'video'
  const isCover = index === items.findIndex(({ kind }) => kind === 'image')
  const name = isCover ? 'تصویر اصلی' : isVideo ? 'ویدیو' : `تصویر ${toPersianDigits(index + 1)}`
  const moveTo = (to: number) => (canChange && items[to] ? () => media.move(index, to) : null)
  return (
    <ZCard padding="p-0" testId="media-card">
      {isVideo ? <VideoArea url={url} /> : <ZNetworkImage url={url} placeholder="skeleton" className="h-45" />}
      <div className="flex items-center gap-2 p-3 ps-4">
        {isCover ? (
          <ZBadge label={name} tone="brand" icon={IconStar} className="me-auto" />
        ) : (
          <ZBadge label={name} className="me-auto" />
        )}
        <PhotoAction icon={IconUp} label="بالاتر" of={name} onPressed={moveTo(index - 1)} />
        <PhotoAction icon={IconDown} label="پایین‌تر" of={name} onPressed={moveTo(index + 1)} />
        <PhotoAction
          icon={IconDelete}
          label="حذف رسانه"
          of={name}
          destructive
          onPressed={canChange ? () => media.remove(index) : null}
        />
      </div>
    </ZCard>
  )
}

function VideoArea({ url }: { url: string | null }) {
  const showModal = useModal()
  return (
    <div className="grid h-45 place-items-center bg-surface-strong">
      {url ? (
        <ZPressable
          onTap={() => showModal('listing-video', nav => showVideoDialog(nav, url))}
          semanticLabel="پخش ویدیو"
          title="پخش ویدیو"
          className="grid size-14 place-items-center rounded-full bg-black/40 text-gray-0"
        >
          <IconPlay className="size-8" />
        </ZPressable>
      ) : (
        <IconVideo className="size-8 text-muted-foreground" />
      )}
    </div>
  )
}

function PhotoAction(props: { icon: ZIcon; label: string; of: string; onPressed: ZAction; destructive?: boolean }) {
  const { icon: Icon, label, onPressed, destructive } = props
  return (
    <ZPressable
      onTap={onPressed}
      semanticLabel={label}
      title={label}
      aria-description={props.of}
      className={cx(
        'grid size-10 shrink-0 place-items-center rounded-sm border disabled:opacity-40',
        destructive ? 'border-destructive/35 bg-danger-50 text-destructive dark:bg-danger-500/12' : 'bg-card',
      )}
    >
      <Icon />
    </ZPressable>
  )
}
