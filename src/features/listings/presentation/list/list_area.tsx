import { ZButton } from '~/design_system/buttons/z_button'
import type { ZAction } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { ZVirtualRows } from '~/design_system/page/z_virtual_rows'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import { useProvider } from '~/platform/providers/react'
import IconInbox from '~icons/ic/outline-inbox'
import { isFiltered } from '../../domain/listing_filter'
import { ListingCard } from '../card/listing_card'
import { listingsRequestProvider, listingsViewProvider } from './listings_providers'
import { useListingsController, useListingsState } from './use_listings'

const CARD_HEIGHT_PX = 420

export function ListArea({ isWritable, onAdd }: { isWritable: boolean; onAdd: ZAction }) {
  const controller = useListingsController()
  const view = useProvider(listingsViewProvider)
  const { loadCount } = useProvider(listingsRequestProvider)
  const { busyIds, revealedPhones, isBulkDeleting } = useListingsState()
  if (view.status === 'loading') return LOADING
  if (view.status === 'failed') return <ZErrorState error={view.error} onRetry={controller.load} />
  if (view.items.length === 0) {
    return (
      <ZEmptyState
        icon={IconInbox}
        title={isFiltered(view.search) ? 'فایلی با این فیلتر پیدا نشد' : 'هنوز فایلی ثبت نکرده‌اید'}
        message="اطلاعات ملک و تصاویر آن را برای ثبت فایل وارد کنید."
        action={<ZButton label="افزودن فایل" onPressed={onAdd} />}
      />
    )
  }
  return (
    <ZVirtualRows items={view.items} rowHeight={CARD_HEIGHT_PX} className="mt-1 -mb-3">
      {listing => (
        <div key={listing.id} className="pb-3">
          <ListingCard
            {...{ listing, isWritable, isBulkDeleting, loadCount }}
            isSelected={view.selected.has(listing.id)}
            isBusy={busyIds.has(listing.id)}
            isPhoneRevealed={revealedPhones.has(listing.id)}
          />
        </div>
      )}
    </ZVirtualRows>
  )
}

const LOADING = (
  <ZSkeleton testId="listings-skeleton" className="mt-1 flex flex-col gap-3">
    {[1, 2, 3].map(number => (
      <ZCard key={number} padding="p-0">
        <div className="h-44 bg-muted" />
        <p className="px-4 pt-4 text-title-medium">عنوان فایل و وضعیت</p>
        <p className="px-4 pt-1 pb-4">قیمت و مشخصات فایل</p>
      </ZCard>
    ))}
  </ZSkeleton>
)
