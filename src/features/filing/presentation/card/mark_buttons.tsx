import { type ZAction, ZPressable } from '~/design_system/buttons/z_pressable'
import { ZBadge } from '~/design_system/content/z_badge'
import { cx } from '~/design_system/cx'
import type { ZIcon } from '~/design_system/z_icon'
import IconCheck from '~icons/ic/round-check-circle'
import IconCheckOutline from '~icons/ic/round-check-circle-outline'
import IconStar from '~icons/ic/round-star'
import IconStarOutline from '~icons/ic/round-star-outline'
import { type FilingAd, marksOf } from '../../domain/filing_models'
import { useAdActions } from '../state/use_ad'

export const favoriteLabel = (isFavorite: boolean) => (isFavorite ? 'برداشتن از علاقه‌مندی‌ها' : 'افزودن به علاقه‌مندی‌ها')
export const reviewLabel = (isReviewed: boolean) =>
  isReviewed ? 'برداشتن نشان بررسی‌شده' : 'نشان‌گذاری به‌عنوان بررسی‌شده'

interface MarkButtonProps {
  ad: FilingAd
  onLongPress?: ZAction
}

const TAP_AREA = 'grid size-12 shrink-0 place-items-center rounded-full -outline-offset-2'

export function FavoriteButton({ ad, onLongPress }: MarkButtonProps) {
  const actions = useAdActions()
  const { favorite } = marksOf(ad)
  return (
    <ZPressable
      onTap={() => actions.toggleFavorite(ad)}
      onLongPress={onLongPress}
      semanticLabel={favoriteLabel(favorite)}
      aria-pressed={favorite}
      className={cx(TAP_AREA, 'pointer-events-auto')}
    >
      <span
        className={cx('rounded-full transition-colors duration-fast', favorite ? 'bg-card' : 'bg-surface-strong/75')}
      >
        <span
          className={cx(
            'grid size-9 place-items-center rounded-full transition-colors duration-fast',
            favorite && ZBadge.colors('warning').background,
          )}
        >
          <Face icon={IconStarOutline} isShown={!favorite} className="size-5.5 text-gray-0" shownScale="scale-92" />
          <Face icon={IconStar} isShown={favorite} className="size-5.5 text-warning-500" />
        </span>
      </span>
    </ZPressable>
  )
}

export function ReviewButton({ ad, onLongPress }: MarkButtonProps) {
  const actions = useAdActions()
  const { reviewed } = marksOf(ad)
  return (
    <ZPressable
      onTap={() => actions.toggleReviewed(ad)}
      onLongPress={onLongPress}
      semanticLabel={reviewLabel(reviewed)}
      aria-pressed={reviewed}
      className={TAP_AREA}
    >
      <Face icon={IconCheckOutline} isShown={!reviewed} className="size-6 text-muted-foreground" />
      <Face icon={IconCheck} isShown={reviewed} className="size-6 text-success-700" />
    </ZPressable>
  )
}

interface FaceProps {
  icon: ZIcon
  isShown: boolean
  className: string
  shownScale?: string
}

/** One of two icons in the same cell of a grid: the new one springs up while the old one shrinks away. */
function Face({ icon: Icon, isShown, className, shownScale }: FaceProps) {
  return (
    <Icon
      className={cx(
        'col-start-1 row-start-1 transition-[scale]',
        isShown ? cx('ease-back-out', shownScale) : 'scale-0 duration-fast',
        className,
      )}
    />
  )
}
