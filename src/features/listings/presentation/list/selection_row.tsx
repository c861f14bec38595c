import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZCheckbox } from '~/design_system/choices/z_checkbox'
import { cx } from '~/design_system/cx'
import IconDelete from '~icons/ic/round-delete-outline'
import { listingSelectionState } from '../../domain/listing_selection'
import { hasAnswer } from './listings_state'
import type { ListingsProps } from './use_listings'

const BOX_VALUES = { none: false, some: 'mixed', all: true } as const

/** While something is selected it stays at the top, so that its button is at hand from every card. */
export function SelectionRow({ controller, state }: ListingsProps) {
  const { items, selected, isLoading, isBulkDeleting } = state
  // Keeps the row's place, or the cards would jump when they come.
  if (isLoading) return <div className="h-12" />
  if (!hasAnswer(state) || items.length === 0) return null
  const ids = items.map(({ id }) => id)
  const hasSelection = selected.size > 0
  return (
    <div
      className={cx('-mx-4 flex items-center gap-2 bg-surface-subtle ps-5 pe-4', hasSelection && 'sticky top-0 z-10')}
    >
      <ZCheckbox
        value={BOX_VALUES[listingSelectionState(selected, ids)]}
        onChanged={isBulkDeleting ? null : () => controller.toggleAll()}
        className="min-w-0 flex-1 text-label-large"
      >
        {hasSelection ? `${toPersianDigits(selected.size)} انتخاب شده` : 'انتخاب همه فایل‌های این صفحه'}
      </ZCheckbox>
      {hasSelection && (
        <ZButton
          label={isBulkDeleting ? 'در حال حذف' : 'حذف انتخاب‌ها'}
          icon={IconDelete}
          variant="destructive"
          size="sm"
          onPressed={isBulkDeleting ? null : () => controller.deleteSelected()}
        />
      )}
    </div>
  )
}
