import type { ListingsRepository } from '../../../data/listings_repository'
import type { ListingForm } from '../../../domain/listing_form'
import type { ListingLocation } from '../../../domain/listing_models'
import { capitalFirst } from '../../../domain/location_order'

type LocationLevel = 'provinces' | 'cities' | 'neighborhoods'

interface LocationList {
  readonly items: readonly ListingLocation[]
  readonly isLoading: boolean
}

const EMPTY: LocationList = { items: [], isLoading: false }

/** 0 when none is chosen, or the text is no id. */
export function locationId(form: ListingForm, key: 'province_id' | 'city_id'): number {
  return /^\d+$/.test(form.value(key)) ? Number(form.value(key)) : 0
}

/** The provinces, the cities of the form's province and the neighbourhoods of its city. */
export class EditorLocations {
  provinces = EMPTY
  cities = EMPTY
  neighborhoods = EMPTY
  /** Stays until all the lists are asked for again. */
  error: unknown = null
  readonly #repository: ListingsRepository
  readonly #form: () => ListingForm
  readonly #onChanged: () => void
  readonly #requests = { provinces: 0, cities: 0, neighborhoods: 0 }

  constructor(repository: ListingsRepository, form: () => ListingForm, onChanged: () => void) {
    this.#repository = repository
    this.#form = form
    this.#onChanged = onChanged
  }

  /** One after another: the order of the cities needs the province's name. */
  readonly loadAll = async (): Promise<void> => {
    this.error = null
    if (!(await this.#load('provinces', this.#repository.locations()))) return
    if (await this.#loadCities()) await this.#loadNeighborhoods()
  }

  followProvince(): void {
    this.cities = EMPTY
    void this.#loadCities()
    this.followCity()
  }

  followCity(): void {
    this.neighborhoods = EMPTY
    void this.#loadNeighborhoods()
  }

  /** The answers under way no longer count. */
  cancel(): void {
    for (const level of ['provinces', 'cities', 'neighborhoods'] as const) {
      this.#requests[level]++
      this[level] = EMPTY
    }
  }

  #loadCities(): Promise<boolean> {
    const province = locationId(this.#form(), 'province_id')
    const ordered = (cities: ListingLocation[]) =>
      capitalFirst(this.provinces.items.find(({ id }) => id === province)?.name ?? '', cities)
    return this.#load('cities', province > 0 ? this.#repository.locations({ province }).then(ordered) : null)
  }

  #loadNeighborhoods(): Promise<boolean> {
    const city = locationId(this.#form(), 'city_id')
    return this.#load('neighborhoods', city > 0 ? this.#repository.locations({ city }) : null)
  }

  /** Without an `answer` to wait for, the list is empty. False when a newer request has taken this one's place. */
  async #load(level: LocationLevel, answer: Promise<ListingLocation[]> | null): Promise<boolean> {
    const request = ++this.#requests[level]
    this[level] = answer ? { ...this[level], isLoading: true } : EMPTY
    this.#onChanged()
    if (!answer) return true
    const [outcome] = await Promise.allSettled([answer])
    if (request !== this.#requests[level]) return false
    if (outcome.status === 'rejected') this.error = outcome.reason
    this[level] = { items: outcome.status === 'fulfilled' ? outcome.value : this[level].items, isLoading: false }
    this.#onChanged()
    return true
  }
}
