import { matchesSearch } from '~/core/utils/search'
import type { Listing } from '~/features/listings/exports'
import { tourPhoto } from './tour_photo'

export const listingName = ({ title, genericCode }: Listing): string => title || genericCode || 'ملک بدون عنوان'

export function imagesOf({ media }: Listing): string[] {
  return media.filter(({ kind, url }) => kind === 'image' && url).map(({ url }) => url)
}

export const usablePhotos = (listing: Listing): string[] => imagesOf(listing).filter(tourPhoto)

export function searchListings(listings: readonly Listing[], search: string): readonly Listing[] {
  return listings.filter(listing =>
    matchesSearch([listingName(listing), listing.genericCode, listing.city, listing.neighborhood].join(' '), search),
  )
}
