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
import type { ListingStatus } from '../../domain/listing_status'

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
  readonly items: readonly Listing[]
  /** Of all that match. */
  readonly total: number
  /** What it answers. */
  readonly search: ListingSearch
  /** For the bulk delete, in the order of selection. Every load begins without any. */
  readonly selected: ReadonlySet<string>
}

const NONE: ReadonlySet<string> = new Set()

/** One page of the agent's listings. A listing that has not changed stays the same object. */
class ListingsNotifier extends AsyncNotifier<ListingsPage> {
  async build(ref: Ref): Promise<ListingsPage> {
    const repository = ref.watch(listingsRepositoryProvider)
    const { search } = ref.watch(listingsRequestProvider)
    const { data, total } = await repository.list(buildListingFilters(search), ref.signal)
    const known = this.state.value?.items ?? []
    const items = (data ?? []).map(item => known.find(listing => isEqual(listing, item)) ?? item)
    const page = { items, total: total ?? items.length, search, selected: NONE }
    const lastPage = pageCount(page.total)
    if (items.length === 0 && search.page > lastPage && !ref.signal.aborted) {
      ref.read(listingsRequestProvider.notifier).ask({ ...search, page: lastPage })
    }
    return page
  }

  /** Changes a listing as it now stands in the list. */
  mark(id: string, status: ListingStatus): void {
    this.change(page => ({ ...page, items: page.items.map(item => (item.id === id ? { ...item, status } : item)) }))
  }

  /** Only what is shown: a bulk delete must take nothing that the agent does not see. */
  select(choose: (selected: ReadonlySet<string>, shown: readonly string[]) => Iterable<string>): void {
    this.change(page => {
      const shown = page.items.map(({ id }) => id)
      return { ...page, selected: new Set([...choose(page.selected, shown)].filter(id => shown.includes(id))) }
    })
  }

  /** Takes out what the server has deleted. A load follows. */
  drop(ids: readonly string[]): void {
    this.change(page => {
      const items = page.items.filter(({ id }) => !ids.includes(id))
      return { ...page, items, total: page.total - (page.items.length - items.length), selected: NONE }
    })
  }
}

export const listingsProvider = asyncNotifierProvider(() => new ListingsNotifier(), WITH_THE_SCREEN)

export const listingDraftsProvider = futureProvider(ref => {
  ref.watch(listingsRequestProvider)
  return ref.watch(listingsRepositoryProvider).drafts(ref.signal)
}, WITH_THE_SCREEN)

export type ListingsView =
  { status: 'loading' } | { status: 'failed'; error: unknown } | ({ status: 'loaded' } & ListingsPage)

/** A reload keeps the cards, also when it fails; those of another search would mislead. */
export const listingsViewProvider = provider((ref): ListingsView => {
  const { value, error, isLoading } = ref.watch(listingsProvider)
  const isCurrent = !isLoading && error === undefined
  const isSameSearch = value?.search === ref.watch(listingsRequestProvider).search
  if (value && isSameSearch && (isCurrent || value.items.length > 0)) return { status: 'loaded', ...value }
  return isLoading ? { status: 'loading' } : { status: 'failed', error }
}, WITH_THE_SCREEN)

export const pageCount = (total: number) => clamp(Math.ceil(total / LISTINGS_PAGE_SIZE), 1, MAX_PAGES)
