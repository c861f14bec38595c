import type { Page } from '~/core/network/api_client'
import { actionableMessage } from '~/core/network/api_error'
import { PagedNotifier } from '~/core/paging/paged_notifier'
import { accountToast } from '~/core/session/account_toast'
import { sessionStoreProvider } from '~/core/session/session_store'
import { asyncNotifierProvider, family, provider, type Ref } from '~/platform/providers/container'
import { filingApiProvider } from '../../data/filing_api'
import {
  adById,
  emptyFeed,
  type FilingFeed,
  feedQuery,
  nextPage,
  undoOf,
  withAdBack,
  withAds,
  withMarks,
} from '../../domain/filing_feed'
import type { FilingAd, FilingPersonalPatch } from '../../domain/filing_models'
import { filingAreaProvider, filingFiltersProvider, filingPrecisionProvider } from './filing_providers'

/** The one list of ads: its pages, and the marks that show at once and go back when the server refuses them. */
export class FilingFeedNotifier extends PagedNotifier<FilingFeed> {
  /** The ads that marks took out of the list since a page was last asked for. */
  #removedIds = new Set<string>()

  async build(ref: Ref): Promise<FilingFeed> {
    this.#removedIds = new Set()
    // The precision is not sent, for the server applies the saved one; but a new one means other ads.
    const precision = ref.watch(filingPrecisionProvider)
    const filters = ref.watch(filingFiltersProvider)
    const area = await ref.watch(filingAreaProvider.future)
    const feed = emptyFeed(feedQuery(area, precision, filters))
    if (area.areas.length === 0) return feed
    return withAds(feed, await ref.read(filingApiProvider).ads(feed.query.filters, 1, ref.signal))
  }

  protected async readNext(feed: FilingFeed, signal: AbortSignal): Promise<Page<FilingAd>> {
    const counted = this.#removedIds
    const page = nextPage(feed, counted.size)
    this.#removedIds = new Set()
    try {
      return { ...(await this.ref.read(filingApiProvider).ads(feed.query.filters, page, signal)), page }
    } catch (error) {
      if (!signal.aborted) for (const id of counted) this.#removedIds.add(id)
      throw error
    }
  }

  protected override append(feed: FilingFeed, next: Page<FilingAd>): FilingFeed {
    return withAds(feed, next, this.#removedIds)
  }

  /** Whether the server took the change. While one save of an ad is under way, another is refused in silence. */
  async updatePersonal(id: string, patch: FilingPersonalPatch): Promise<boolean> {
    const before = this.state.value
    const ad = adById(before, id)
    if (!before || !ad || before.pendingIds.includes(id)) return false
    const { container } = this.ref
    const sessionStore = container.read(sessionStoreProvider)
    const { signIn } = sessionStore
    const toast = accountToast(container)
    const isSameList = (feed: FilingFeed) => feed.query === before.query
    const finish = (change: (feed: FilingFeed) => FilingFeed) => {
      if (sessionStore.signIn !== signIn) return
      // In a list that was loaded since, the id can only be pending for a later save.
      const unlock = (feed: FilingFeed) => ({ ...feed, pendingIds: feed.pendingIds.filter(other => other !== id) })
      this.#mark(id, feed => change(isSameList(feed) ? unlock(feed) : feed))
    }

    this.#mark(id, feed => withMarks({ ...feed, pendingIds: [...feed.pendingIds, id] }, id, patch))
    try {
      const saved = await container.read(filingApiProvider).updatePersonal(id, patch)
      finish(feed => withMarks(feed, id, saved ?? patch))
      return true
    } catch (error) {
      // A list that was loaded since holds what the server knows: nothing is put into it.
      finish(feed =>
        isSameList(feed) && !adById(feed, id)
          ? withAdBack(feed, ad, before.items.indexOf(ad))
          : withMarks(feed, id, undoOf(patch, ad)),
      )
      toast.error(actionableMessage(error))
      return false
    }
  }

  /** Notes a removal both when it shows and when it is saved: a page asked for in between may still count the ad. */
  #mark(id: string, change: (feed: FilingFeed) => FilingFeed): void {
    this.change(feed => {
      const changed = change(feed)
      if (adById(changed, id)) this.#removedIds.delete(id)
      else if (adById(feed, id) || feed.pendingIds.includes(id)) this.#removedIds.add(id)
      return changed
    })
  }
}

export const filingFeedProvider = asyncNotifierProvider(() => new FilingFeedNotifier())

/** One ad of the feed, or null. Who watches it is not disturbed by the other ads. */
export const filingAdProvider = family((id: string) => provider(ref => adById(ref.watch(filingFeedProvider).value, id)))
