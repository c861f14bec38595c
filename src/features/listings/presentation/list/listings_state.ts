import { clamp } from '~/core/utils/number'
import { LISTINGS_PAGE_SIZE, type ListingFilters, type ListingSearch } from '../../domain/listing_filter'
import type { Listing, ListingDraft } from '../../domain/listing_models'

const MAX_PAGES = 999_999

/** All that the listings screen shows. */
export interface ListingsState extends ListingSearch {
  readonly items: readonly Listing[]
  readonly total: number
  readonly isLoading: boolean
  /** How often the skeleton was shown. Each time, the covers that failed are asked for again. */
  readonly loadCount: number
  readonly error: unknown
  readonly drafts: readonly ListingDraft[]
  readonly areDraftsLoading: boolean
  readonly draftsError: unknown
  /** Why the last status change or delete failed. Loads leave it. */
  readonly actionError: unknown
  /** The listings whose status change is under way. */
  readonly busyIds: ReadonlySet<string>
  /** In the order of selection. */
  readonly selected: ReadonlySet<string>
  readonly revealedPhones: ReadonlySet<string>
  readonly isBulkDeleting: boolean
}

/** What belongs to one account, before its first load. */
export const NOTHING_LOADED = {
  items: [],
  total: 0,
  isLoading: true,
  error: undefined,
  drafts: [],
  areDraftsLoading: true,
  draftsError: undefined,
  actionError: undefined,
  busyIds: new Set<string>(),
  selected: new Set<string>(),
} satisfies Partial<ListingsState>

export const FIRST_STATE: ListingsState = {
  ...NOTHING_LOADED,
  search: '',
  status: 'all',
  sort: 'newest',
  filters: {},
  page: 1,
  loadCount: 0,
  revealedPhones: new Set(),
  isBulkDeleting: false,
}

export const pageCount = (total: number) => clamp(Math.ceil(total / LISTINGS_PAGE_SIZE), 1, MAX_PAGES)

/** Also counts a bound whose field the deal type hides. */
export function filterCount(filters: ListingFilters): number {
  return Object.values(filters).filter(value => value !== '' && value !== 'all').length
}

export function isFiltered({ search, status, filters }: ListingsState): boolean {
  return search !== '' || status !== 'all' || Object.keys(filters).length > 0
}

export const hasAnswer = ({ isLoading, error }: ListingsState) => !isLoading && error === undefined
