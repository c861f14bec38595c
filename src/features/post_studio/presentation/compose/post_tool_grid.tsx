import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import IconFilm from '~icons/ic/outline-movie'
import IconPalette from '~icons/ic/outline-palette'
import IconSparkle from '~icons/ic/round-auto-awesome'
import IconUpload from '~icons/ic/round-upload'
import { type PostMediaToolId, postMediaTools } from '../../domain/post_tools'
import { TwoColumnGrid } from './compose_section'

const LOOKS = {
  upload: { Icon: IconUpload, background: 'bg-muted', foreground: 'text-foreground' },
  zolvaneVideo: { Icon: IconFilm, ...ZBadge.colors('brand') },
  ai: { Icon: IconSparkle, ...ZBadge.colors('warning') },
  cover: { Icon: IconPalette, ...ZBadge.colors('success') },
}

interface PostToolGridProps {
  isUploading: boolean
  onTool: (id: PostMediaToolId) => void
}

export function PostToolGrid({ isUploading, onTool }: PostToolGridProps) {
  return (
    <TwoColumnGrid>
      {postMediaTools.map(({ id, title, description }) => {
        const { Icon, background, foreground } = LOOKS[id]
        const isBusy = id === 'upload' && isUploading
        return (
          <ZCard
            key={id}
            onTap={isBusy ? null : () => onTool(id)}
            padding="p-3"
            testId={`tool-${id}`}
            className={cx('flex flex-col', isBusy && 'opacity-60')}
          >
            <span className={cx('grid size-10 place-items-center rounded-md', background, foreground)}>
              <Icon className="size-5.25" />
            </span>
            <p className="mt-2 text-title-small">{isBusy ? 'در حال بارگذاری…' : title}</p>
            <p className="mt-1 mb-2 text-body-small">{description}</p>
            <p className={cx('mt-auto font-semibold text-label-small', id === 'ai' && foreground)}>
              {id === 'ai' ? 'مصرف اعتبار هوش مصنوعی' : 'بدون مصرف اعتبار'}
            </p>
          </ZCard>
        )
      })}
    </TwoColumnGrid>
  )
}
