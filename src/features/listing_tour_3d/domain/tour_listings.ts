import { searchKey } from '~/core/utils/search'
import type { Listing } from '~/features/listings/exports'
import { tourPhoto } from './tour_photo'

export const listingName = ({ title, genericCode }: Listing): string => title || genericCode || 'ملک بدون عنوان'

export function imagesOf({ media }: Listing): string[] {
  return media.filter(({ kind, url }) => kind === 'image' && url).map(({ url }) => url)
}

export const usablePhotos = (listing: Listing): string[] => imagesOf(listing).filter(tourPhoto)

export function searchListings(listings: readonly Listing[], search: string): readonly Listing[] {
  const query = searchKey(search)
  if (!query) return listings
  return listings.filter(listing =>
    searchKey([listingName(listing), listing.genericCode, listing.city, listing.neighborhood].join(' ')).includes(
      query,
    ),
  )
}
