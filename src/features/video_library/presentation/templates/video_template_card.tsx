import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { useProvider } from '~/platform/providers/react'
import IconWand from '~icons/ic/outline-auto-fix-high'
import IconCoin from '~icons/ic/outline-toll'
import { videoQuoteProvider } from '../../data/video_api'
import type { VideoTemplate } from '../../domain/video_templates'
import type { LibraryActions } from '../library_actions'
import { FETCHING_PRICE, useHasQuote, useVideoLock, VideoHintRow, videoKindIcon } from '../video_parts'
import { VideoTemplateThumb } from './video_template_thumb'

export function VideoTemplateCard({ template, actions }: { template: VideoTemplate; actions: LibraryActions }) {
  const { kind, title, label, description } = template
  const isLocked = useVideoLock() !== null
  const cost = useProvider(videoQuoteProvider, ({ value }) => value?.credits)
  return (
    <ZCard padding="p-0" testId={`video-template-${kind}`} className="mb-3 overflow-clip">
      <VideoTemplateThumb
        template={template}
        url={actions.templatePreview(kind)}
        onFullScreen={() => actions.previewTemplate(template)}
      />
      <div className="flex flex-col gap-3 p-4">
        <div>
          <h2 className="text-title-medium">{title}</h2>
          <p className="mt-1 text-body-medium text-muted-foreground">{description}</p>
        </div>
        <div className="flex flex-wrap items-center justify-between gap-x-2 gap-y-1">
          <ZBadge label={label} icon={videoKindIcon(kind)} />
          <p className="flex items-center gap-1 text-label-large text-primary">
            <IconCoin className="size-4" />
            {cost === undefined ? FETCHING_PRICE : `${toPersianDigits(cost)} اعتبار`}
          </p>
        </div>
        <CreateButton template={title} onPressed={isLocked ? null : () => actions.generate(kind)} />
        {isLocked && <VideoHintRow text="برای ساخت، اشتراک فعالِ دارای این امکان لازم است." />}
      </div>
    </ZCard>
  )
}

function CreateButton({ template, onPressed }: { template: string; onPressed: ZAction }) {
  const hasQuote = useHasQuote()
  return (
    <div className="max-text-scale-130">
      <ZButton
        label="ساخت با این قالب"
        aria-description={template}
        icon={IconWand}
        size="lg"
        expand
        onPressed={hasQuote ? onPressed : null}
      />
    </div>
  )
}
