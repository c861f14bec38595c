import { type FilingAd, marksOf } from './filing_models'

export type FilingPersonalFilter = 'all' | 'guaranteed' | 'probable'

/** What narrows the feed. An empty text lets everything through. */
export interface FilingFilters {
  readonly transactionType: '' | 'sale' | 'rent'
  readonly neighborhoodId: string
  readonly reviewed: '' | 'reviewed' | 'unreviewed'
  readonly personal: FilingPersonalFilter
  readonly favorite: boolean
}

export const NO_FILTERS: FilingFilters = {
  transactionType: '',
  neighborhoodId: '',
  reviewed: '',
  personal: 'all',
  favorite: false,
}

/** The filters that a link to the feed names. */
export function filtersFromQuery(query: Record<string, string | undefined>, guaranteeAllowed: boolean): FilingFilters {
  const { transactionType, neighborhoodId = '', reviewed, personal, favorite } = query
  return {
    transactionType: transactionType === 'sale' || transactionType === 'rent' ? transactionType : '',
    neighborhoodId,
    reviewed: reviewed === 'reviewed' || reviewed === 'unreviewed' ? reviewed : '',
    personal: personal === 'probable' || (personal === 'guaranteed' && guaranteeAllowed) ? personal : 'all',
    favorite: favorite === 'true',
  }
}

/** The filters that are set, as the server wants them. */
export function toApiQuery(filters: FilingFilters): Record<string, string> {
  const unset = new Map<string, unknown>(Object.entries(NO_FILTERS))
  const set = Object.entries(filters).filter(([name, value]) => value !== unset.get(name))
  return Object.fromEntries(set.map(([name, value]) => [name, String(value)]))
}

export function withKnownNeighborhoods(filters: FilingFilters, neighborhoodIds: readonly string[]): FilingFilters {
  return neighborhoodIds.includes(filters.neighborhoodId) ? filters : { ...filters, neighborhoodId: '' }
}

/** Whether an ad may stay in the list after a change of its marks, which cannot affect the other filters. */
export function adStillMatches(ad: FilingAd, filters: FilingFilters): boolean {
  const { hidden, favorite, reviewed } = marksOf(ad)
  if (hidden || (filters.favorite && !favorite)) return false
  return filters.reviewed === '' || reviewed === (filters.reviewed === 'reviewed')
}
