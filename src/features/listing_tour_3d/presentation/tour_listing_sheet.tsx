import { useState } from 'react'
import { Virtualizer } from 'virtua'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { ZSearchField } from '~/design_system/fields/z_search_field'
import { showZDraggableSheet } from '~/design_system/overlays/z_sheet'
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

export function showTourListingSheet(nav: Navigator, choice: Choice) {
  return showZDraggableSheet<Listing>(nav, close => <TourListingSheet {...choice} onPicked={close} />, {
    title: 'انتخاب ملک',
    snapSizes: [0.6, 0.92],
  })
}

function TourListingSheet({ listings, selectedId, onPicked }: Choice & { onPicked: (listing: Listing) => void }) {
  const [search, setSearch] = useState('')
  const found = searchListings(listings, search)
  return (
    <>
      <ZSearchField
        value={search}
        onChanged={setSearch}
        hint="جست‌وجوی عنوان، کد یا شهر"
        testId="tour-listing-search"
        className="mx-4 mt-0.5 mb-3"
      />
      {/* Keyed, so that each search shows its first rows. */}
      <div key={search} className="scroller min-h-0 flex-1 px-4">
        {found.length === 0 && <p className="py-8 text-center text-muted-foreground">ملکی با این جست‌وجو پیدا نشد.</p>}
        <Virtualizer data={found}>
          {listing => (
            <div key={listing.id} className="pb-3">
              <ListingRow listing={listing} isSelected={listing.id === selectedId} onTap={() => onPicked(listing)} />
            </div>
          )}
        </Virtualizer>
      </div>
    </>
  )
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
