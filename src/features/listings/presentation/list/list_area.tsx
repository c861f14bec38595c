import { useState } from 'react'
import { ZButton } from '~/design_system/buttons/z_button'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { cx } from '~/design_system/cx'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import IconInbox from '~icons/ic/outline-inbox'
import { Listing } from '../../domain/listing_models'
import { ListingCard } from '../card/listing_card'
import { BuiltInSight } from './built_in_sight'
import { isFiltered } from './listings_state'
import type { ListingsProps } from './use_listings'

/**
 * A typical listing, whose card is built unseen while the first page is on its way. The first listing takes that card
 * over, so its answer mostly changes texts: building a card with cold code and styles takes a slow phone 100 ms.
 */
const STAND_IN = Listing.fromJson({
  id: 'stand-in',
  title: 'عنوان فایل و وضعیت',
  generic_code: '1',
  seller_phone: '09000000000',
  price: 1e9,
  area: 100,
  rooms: 2,
  floor: 1,
  building_age: 1,
  amenities: ['parking', 'elevator', 'storage'],
  photo_count: 1,
  created_at: '2026-01-01',
})

export function ListArea({ onAdd, ...listings }: ListingsProps & { onAdd: ZAction }) {
  const { controller, state } = listings
  const { items, isLoading, error } = state
  if (error !== undefined) return <ZErrorState error={error} onRetry={controller.load} />
  if (!isLoading && items.length === 0) {
    return (
      <ZEmptyState
        icon={IconInbox}
        title={isFiltered(state) ? 'فایلی با این فیلتر پیدا نشد' : 'هنوز فایلی ثبت نکرده‌اید'}
        message="اطلاعات ملک و تصاویر آن را برای ثبت فایل وارد کنید."
        action={<ZButton label="افزودن فایل" onPressed={onAdd} />}
      />
    )
  }
  return <Cards {...listings} />
}

function Cards({ controller, state, isWritable }: ListingsProps) {
  const { items, isLoading } = state
  // Only once: a card that has been in sight may have its menu open, and must never turn into another listing's.
  const [heirId, setHeirId] = useState<string | null>(null)
  if (heirId === null && items[0]) setHeirId(items[0].id)
  const rows = heirId === null ? [STAND_IN] : items
  // The old cards stay unseen beneath the skeleton, so that a delete far down the page does not lose the agent's place.
  return (
    <div className="mt-1 grid grid-cols-1 items-start *:col-start-1 *:row-start-1">
      <ul className={cx('flex flex-col gap-3', isLoading && 'invisible')}>
        {rows.map((listing, index) => (
          <BuiltInSight key={listing.id === heirId ? STAND_IN.id : listing.id} isAtOnce={index === 0 && !isLoading}>
            <ListingCard
              {...{ listing, controller, isWritable }}
              isSelected={state.selected.has(listing.id)}
              isBusy={state.busyIds.has(listing.id)}
              isPhoneRevealed={state.revealedPhones.has(listing.id)}
              isBulkDeleting={state.isBulkDeleting}
              loadCount={state.loadCount}
            />
          </BuiltInSight>
        ))}
      </ul>
      {isLoading && LOADING}
    </div>
  )
}

const LOADING = (
  <div className="sticky top-0">
    <ZSkeleton testId="listings-skeleton" className="flex flex-col gap-3">
      {[1, 2, 3].map(number => (
        <ZCard key={number} padding="p-0">
          <div className="h-44 bg-muted" />
          <p className="px-4 pt-4 text-title-medium">عنوان فایل و وضعیت</p>
          <p className="px-4 pt-1 pb-4">قیمت و مشخصات فایل</p>
        </ZCard>
      ))}
    </ZSkeleton>
  </div>
)
