export { listingsRepositoryProvider } from './data/listings_repository'
export { Listing } from './domain/listing_models'
