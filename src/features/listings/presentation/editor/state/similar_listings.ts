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
  #timer: ReturnType<typeof setTimeout> | undefined
  #generation = 0

  constructor(repository: ListingsRepository, onChanged: () => void) {
    this.#repository = repository
    this.#onChanged = onChanged
  }

  schedule({ fields }: ListingForm): void {
    this.cancel()
    const terms = listingSimilaritySearchTerms(fields.neighborhood, fields.seller_phone, fields.tracking_code)
    if (terms.length > 0) this.#timer = setTimeout(() => this.#search(terms), DELAY_MS)
  }

  cancel(): void {
    clearTimeout(this.#timer)
    this.#generation++
    this.found = []
  }

  async #search(terms: string[]): Promise<void> {
    const generation = this.#generation
    const searches = terms.map(q => this.#repository.list({ q, page_size: PAGE_SIZE }))
    // The warnings are only advice: without an answer there are none.
    const answers = await Promise.all(searches).catch(() => [])
    if (generation !== this.#generation) return
    const listings = answers.flatMap(({ data }) => data ?? [])
    this.found = [...new Map(listings.map(listing => [listing.id, listing])).values()]
    this.#onChanged()
  }
}
