import { showZSearchSheet } from '~/design_system/overlays/z_search_sheet'
import { type Listing, ListingChoiceRow } from '~/features/listings/exports'
import type { Navigator } from '~/platform/navigation/navigator'
import { tourIsolate } from '../domain/tour_document'
import { imagesOf, listingName, searchListings } from '../domain/tour_listings'

interface Choice {
  listings: readonly Listing[]
  selectedId: string
}

export function showTourListingSheet(nav: Navigator, { listings, selectedId }: Choice) {
  return showZSearchSheet<Listing>(nav, {
    title: 'انتخاب ملک',
    hint: 'جست‌وجوی عنوان، کد یا شهر',
    searchTestId: 'tour-listing-search',
    clearLabel: null,
    emptyText: 'ملکی با این جست‌وجو پیدا نشد.',
    find: search => searchListings(listings, search),
    row: (listing, pick) => (
      <ListingChoiceRow
        listing={listing}
        name={tourIsolate(listingName(listing))}
        photoPath={imagesOf(listing)[0]}
        isSelected={listing.id === selectedId}
        onTap={pick}
        testId={`tour-listing-${listing.id}`}
      />
    ),
  })
}
