export { listingsRepositoryProvider } from './data/listings_repository'
export { Listing, ListingMedia } from './domain/listing_models'
