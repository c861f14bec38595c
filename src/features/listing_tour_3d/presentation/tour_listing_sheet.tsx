import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { showZSearchSheet } from '~/design_system/overlays/z_search_sheet'
import type { Listing } from '~/features/listings/exports'
import type { Navigator } from '~/platform/navigation/navigator'
import IconHome from '~icons/ic/outline-home'
import IconCheck from '~icons/ic/round-check'
import { tourIsolate } from '../domain/tour_document'
import { imagesOf, listingName, searchListings } from '../domain/tour_listings'
import { TourPhoto } from './tour_photo'

interface Choice {
  listings: readonly Listing[]
  selectedId: string
}

export function showTourListingSheet(nav: Navigator, { listings, selectedId }: Choice) {
  return showZSearchSheet<Listing>(nav, {
    title: 'انتخاب ملک',
    hint: 'جست‌وجوی عنوان، کد یا شهر',
    emptyText: 'ملکی با این جست‌وجو پیدا نشد.',
    find: search => searchListings(listings, search),
    row: (listing, pick) => <ListingRow listing={listing} isSelected={listing.id === selectedId} onTap={pick} />,
  })
}

function ListingRow({ listing, isSelected, onTap }: { listing: Listing; isSelected: boolean; onTap: () => void }) {
  const [cover] = imagesOf(listing)
  const place = [listing.city, listing.neighborhood].filter(Boolean).join('، ')
  return (
    <ZPressable
      onTap={onTap}
      aria-current={isSelected}
      testId={`tour-listing-${listing.id}`}
      className={cx(
        'flex min-h-18 w-full items-center gap-3 rounded-md border p-3 text-start -outline-offset-2',
        isSelected ? 'border-primary bg-accent' : 'bg-card',
      )}
    >
      <TourPhoto
        path={cover}
        label="تصویر ملک"
        icon={cover ? undefined : IconHome}
        className="h-12 w-16 shrink-0 rounded-sm"
      />
      <span className="flex min-w-0 flex-1 flex-col">
        <span className="line-clamp-2 text-title-small">{tourIsolate(listingName(listing))}</span>
        {place && <span className="truncate text-body-small">{place}</span>}
      </span>
      {isSelected && <IconCheck className="text-accent-foreground" />}
    </ZPressable>
  )
}
