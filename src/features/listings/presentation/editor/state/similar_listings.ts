import { Debouncer } from '~/platform/state/debouncer'
import type { Lifetime } from '~/platform/state/latest'
import type { ListingsRepository } from '../../../data/listings_repository'
import type { ListingForm } from '../../../domain/listing_form'
import type { Listing } from '../../../domain/listing_models'
import { listingSimilaritySearchTerms } from '../../../domain/listing_quality'

const DELAY_MS = 400
const PAGE_SIZE = 100

/** Searches for the listings that the form is compared with, once the typing pauses. */
export class SimilarListings {
  found: readonly Listing[] = []
  readonly #repository: ListingsRepository
  readonly #onChanged: () => void
  readonly #typing: Debouncer

  constructor(repository: ListingsRepository, owner: Lifetime, onChanged: () => void) {
    this.#repository = repository
    this.#typing = new Debouncer(DELAY_MS, owner)
    this.#onChanged = onChanged
  }

  schedule({ fields }: ListingForm): void {
    this.found = []
    const terms = listingSimilaritySearchTerms(fields.neighborhood, fields.seller_phone, fields.tracking_code)
    this.#typing.schedule(signal => terms.length > 0 && this.#search(terms, signal))
  }

  async #search(terms: string[], signal: AbortSignal): Promise<void> {
    const searches = terms.map(q => this.#repository.list({ q, page_size: PAGE_SIZE }, signal))
    // The warnings are only advice: without an answer there are none.
    const answers = await Promise.all(searches).catch(() => [])
    if (signal.aborted) return
    const listings = answers.flatMap(({ data }) => data ?? [])
    this.found = [...new Map(listings.map(listing => [listing.id, listing])).values()]
    this.#onChanged()
  }
}
