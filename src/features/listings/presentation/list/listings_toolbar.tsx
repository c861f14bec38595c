import { memo, type Ref } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZFilterButton } from '~/design_system/buttons/z_filter_button'
import { ChipRow } from '~/design_system/choices/chip_row'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZSearchField } from '~/design_system/fields/z_search_field'
import { useModal } from '~/design_system/overlays/use_modal'
import { ZMenu } from '~/design_system/overlays/z_menu'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { useProvider } from '~/platform/providers/react'
import IconDropDown from '~icons/ic/round-arrow-drop-down'
import IconSwap from '~icons/ic/round-swap-vert'
import { filterCount, type ListingFilters, listingSorts } from '../../domain/listing_filter'
import { LISTING_STATUSES, listingStatusLabel } from '../../domain/listing_status'
import { optionsOf } from '../../domain/listing_vocabulary'
import { FilterSheet } from './filter_sheet'
import { listingsControllerProvider } from './listings_controller'
import { listingsRequestProvider, listingsViewProvider } from './listings_providers'
import { useListingsController } from './use_listings'

const STATUS_FILTERS = ['all', ...LISTING_STATUSES.filter(status => status !== 'unknown')]

export function ListingsToolbar({ countRef }: { countRef: Ref<HTMLParagraphElement> }) {
  const controller = useListingsController()
  const { search } = useProvider(listingsRequestProvider)
  const total = useProvider(listingsViewProvider, view => (view.status === 'loaded' ? view.total : null))
  const text = useProvider(listingsControllerProvider, state => state.text)
  return (
    <>
      <div className="flex items-center gap-2">
        <ZSearchField
          value={text}
          onChanged={text => controller.setSearch(text)}
          hint="جست‌وجوی فایل"
          clearLabel={null}
          className="min-w-0 flex-1"
        />
        <FilterButton filters={search.filters} />
      </div>
      <StatusChips status={search.status} />
      <div className="flex items-center justify-between gap-3">
        <p ref={countRef} role="status" tabIndex={-1} className="text-label-large text-muted-foreground">
          {total !== null && `${toPersianDigits(total)} فایل`}
          {total !== null && search.page > 1 && (
            <span className="sr-only">{toPersianDigits(`، صفحهٔ ${search.page}`)}</span>
          )}
        </p>
        <SortMenu sort={search.sort} />
      </div>
    </>
  )
}

const StatusChips = memo(function StatusChips({ status: chosen }: { status: string }) {
  const controller = useListingsController()
  return (
    <ChipRow className="-mx-4 mt-2 px-4">
      {STATUS_FILTERS.map(status => (
        <ZChip
          key={status}
          label={status === 'all' ? 'همه' : listingStatusLabel(status)}
          selected={status === chosen}
          onSelected={() => controller.show({ status })}
        />
      ))}
    </ChipRow>
  )
})

const SortMenu = memo(function SortMenu({ sort }: { sort: string }) {
  const controller = useListingsController()
  return (
    <ZMenu
      tooltip="مرتب‌سازی"
      semanticLabel={`مرتب‌سازی: ${listingSorts.get(sort) ?? ''}`}
      testId="sort-menu"
      items={optionsOf(listingSorts)}
      value={sort}
      onSelected={chosen => controller.show({ sort: chosen })}
      className="flex min-h-12 items-center gap-1 rounded-md text-label-large"
    >
      <IconSwap className="size-4.5 text-muted-foreground" />
      {listingSorts.get(sort)}
      <IconDropDown className="text-muted-foreground" />
    </ZMenu>
  )
})

function FilterButton({ filters }: { filters: ListingFilters }) {
  const controller = useListingsController()
  const showModal = useModal()

  async function chooseFilters() {
    const chosen = await showModal('listing-filters', nav =>
      showZSheet<ListingFilters>(nav, close => <FilterSheet filters={filters} onApply={close} />, {
        title: 'فیلتر پیشرفته',
      }),
    )
    if (chosen) await controller.show({ filters: chosen })
  }

  return <ZFilterButton count={filterCount(filters)} tooltip="فیلتر بیشتر" onPressed={chooseFilters} />
}
