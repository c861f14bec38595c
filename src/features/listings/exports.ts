export { listingsRepositoryProvider } from './data/listings_repository'
export { Listing } from './domain/listing_models'
export { ListingChoiceRow } from './presentation/listing_choice_row'
