import { clamp } from '~/core/utils/number'
import {
  AsyncNotifier,
  asyncNotifierProvider,
  futureProvider,
  Notifier,
  notifierProvider,
  provider,
  type Ref,
} from '~/platform/providers/container'
import { isEqual } from '~/platform/providers/graph'
import { listingsRepositoryProvider } from '../../data/listings_repository'
import { buildListingFilters, LISTINGS_PAGE_SIZE, type ListingSearch } from '../../domain/listing_filter'
import type { Listing } from '../../domain/listing_models'

const MAX_PAGES = 999_999
const WITH_THE_SCREEN = { autoDispose: true }

interface ListingsRequest {
  readonly search: ListingSearch
  /** Another one loads the same anew, and asks again for the covers that failed. */
  readonly loadCount: number
}

class ListingsRequestNotifier extends Notifier<ListingsRequest> {
  build(): ListingsRequest {
    return { search: { search: '', status: 'all', sort: 'newest', filters: {}, page: 1 }, loadCount: 0 }
  }

  /** The same again, if nothing is given. */
  ask(search = this.state.search): void {
    this.state = { search, loadCount: this.state.loadCount + 1 }
  }
}

export const listingsRequestProvider = notifierProvider(() => new ListingsRequestNotifier(), WITH_THE_SCREEN)

interface ListingsPage {
  /** What it answers. */
  readonly search: ListingSearch
  readonly items: readonly Listing[]
  readonly total: number
}

/** One page of the agent's listings. A listing that has not changed stays the same object. */
class ListingsNotifier extends AsyncNotifier<ListingsPage> {
  async build(ref: Ref): Promise<ListingsPage> {
    const repository = ref.watch(listingsRepositoryProvider)
    const { search } = ref.watch(listingsRequestProvider)
    const { data, total } = await repository.list(buildListingFilters(search), ref.signal)
    const known = this.state.value?.items ?? []
    const items = (data ?? []).map(item => known.find(listing => isEqual(listing, item)) ?? item)
    const page = { search, items, total: total ?? items.length }
    const lastPage = pageCount(page.total)
    if (items.length === 0 && search.page > lastPage && !ref.signal.aborted) {
      ref.read(listingsRequestProvider.notifier).ask({ ...search, page: lastPage })
    }
    return page
  }

  /** Changes a listing as it now stands in the list. */
  mark(id: string, changes: Partial<Listing>): void {
    const { value } = this.state
    if (!value) return
    const items = value.items.map(item => (item.id === id ? { ...item, ...changes } : item))
    this.state = { ...this.state, value: { ...value, items } }
  }
}

export const listingsProvider = asyncNotifierProvider(() => new ListingsNotifier(), WITH_THE_SCREEN)

export const listingDraftsProvider = futureProvider(ref => {
  ref.watch(listingsRequestProvider)
  return ref.watch(listingsRepositoryProvider).drafts(ref.signal)
}, WITH_THE_SCREEN)

export type ListingsView =
  { status: 'loading' } | { status: 'failed'; error: unknown } | ({ status: 'loaded' } & ListingsPage)

/** A reload keeps the cards; those of another search would mislead. */
export const listingsViewProvider = provider((ref): ListingsView => {
  const { value, error, isLoading } = ref.watch(listingsProvider)
  if (error !== undefined) return isLoading ? { status: 'loading' } : { status: 'failed', error }
  if (!value || (isLoading && value.search !== ref.watch(listingsRequestProvider).search)) return { status: 'loading' }
  return { status: 'loaded', ...value }
}, WITH_THE_SCREEN)

export const pageCount = (total: number) => clamp(Math.ceil(total / LISTINGS_PAGE_SIZE), 1, MAX_PAGES)
