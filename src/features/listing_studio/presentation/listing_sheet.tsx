import { toPersianDigits } from '~/core/utils/number'
import { matchesSearch } from '~/core/utils/search'
import { showZSearchSheet } from '~/design_system/overlays/z_search_sheet'
import { type Listing, ListingChoiceRow } from '~/features/listings/exports'
import type { Navigator } from '~/platform/navigation/navigator'
import { listingName, studioPhotos } from '../domain/studio_selection'

interface Choice {
  listings: readonly Listing[]
  selectedId: string | undefined
}

export function showStudioListingSheet(nav: Navigator, { listings, selectedId }: Choice) {
  return showZSearchSheet<Listing>(nav, {
    title: 'انتخاب فایل',
    hint: 'جست‌وجوی عنوان، کد یا شهر',
    emptyText: 'فایلی با این جست‌وجو پیدا نشد.',
    find: search =>
      listings.filter(one => matchesSearch([one.title, one.genericCode, one.city, one.neighborhood].join(' '), search)),
    row(listing, pick) {
      const photos = studioPhotos(listing)
      return (
        <ListingChoiceRow
          listing={listing}
          name={listingName(listing)}
          photoPath={photos[0]}
          detail={photos.length ? `${toPersianDigits(photos.length)} عکس` : 'بدون عکس'}
          isSelected={listing.id === selectedId}
          onTap={pick}
          testId={`studio-file-${listing.id}`}
        />
      )
    },
  })
}
