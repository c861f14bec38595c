import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZIconButton } from '~/design_system/buttons/z_icon_button'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { ZCard } from '~/design_system/content/z_card'
import { ZWrittenLine } from '~/design_system/content/z_written_line'
import IconShare from '~icons/ic/outline-share'
import Icon360 from '~icons/ic/round-360'
import IconMore from '~icons/ic/round-more-vert'
import IconOpen from '~icons/ic/round-open-in-new'
import { type ExistingTour, startScene, TourDraft, tourIsolate } from '../domain/tour_document'
import { TourPhoto } from './tour_photo'

interface TourCardProps {
  tour: ExistingTour
  onOpen?: ZAction
  onShare?: ZAction
  /** Opens the menu. Without this, the card has no menu button. */
  onMenu?: ZAction
}

export function TourCard({ tour, onOpen, onShare, onMenu }: TourCardProps) {
  const content = TourDraft.fromTour(tour)
  const cover = startScene(content)?.photo_url
  const panoramas = content.scenes.filter(({ kind }) => kind === 'panorama').length
  const title = tourIsolate(tour.title)
  return (
    <ZCard testId={`tour-card-${tour.id}`} className="flex flex-col gap-3">
      <div className="flex items-center gap-3">
        <TourPhoto
          path={cover}
          label="تصویر شروع تور"
          icon={cover ? undefined : Icon360}
          className="h-16.5 w-22 shrink-0 rounded-md"
        />
        <ZWrittenLine as="h3" text={tour.title} className="line-clamp-2 min-w-0 flex-1 text-title-medium" />
        {onMenu && (
          <ZIconButton
            icon={IconMore}
            tooltip={`گزینه‌های ${title}`}
            onPressed={onMenu}
            testId={`tour-menu-${tour.id}`}
            className="-me-2 text-muted-foreground"
          />
        )}
      </div>
      {content.scenes.length > 0 && (
        <div className="flex flex-wrap gap-2">
          <ZBadge label={`${toPersianDigits(content.scenes.length)} عکس`} />
          {panoramas > 0 && <ZBadge label={`${toPersianDigits(panoramas)} پانوراما`} tone="brand" />}
        </div>
      )}
      <div className="flex items-center gap-2">
        <ZButton
          label="مشاهده تور"
          aria-label={`مشاهده تور ${title}`}
          variant="secondary"
          size="lg"
          icon={IconOpen}
          onPressed={onOpen}
          testId={`tour-open-${tour.id}`}
          className="flex-1"
        />
        <ZIconButton
          icon={IconShare}
          tooltip="اشتراک لینک"
          aria-label={`اشتراک لینک ${title}`}
          variant="outlined"
          square="lg"
          onPressed={onShare}
          testId={`tour-share-${tour.id}`}
        />
      </div>
    </ZCard>
  )
}
