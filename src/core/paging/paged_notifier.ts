import { AsyncNotifier } from '~/platform/providers/container'
import type { Page } from '../network/api_client'
import { type PagedList, withPage } from './paged_list'

/** A paged list as a provider. Its `build` gives the first page: `withPage(EMPTY_LIST, await …)`. */
export abstract class PagedNotifier<List extends PagedList> extends AsyncNotifier<List> {
  protected abstract readNext(list: List, signal: AbortSignal): Promise<Page<List['items'][number]>>

  /** A failure stands in `loadMoreError`. */
  async loadMore(): Promise<void> {
    const { ref } = this
    const { value: list, isLoading, error } = this.state
    // During a reload the page number is the old list's: going on from it would leave a gap in the new one.
    if (!list?.hasMore || list.loadingMore || isLoading || error !== undefined) return
    this.change(now => ({ ...now, loadingMore: true, loadMoreError: undefined }))
    try {
      const next = await this.readNext(list, ref.signal)
      if (!ref.signal.aborted) this.change(now => this.append(now, next))
    } catch (loadMoreError) {
      if (!ref.signal.aborted) this.change(now => ({ ...now, loadingMore: false, loadMoreError }))
    }
  }

  protected append(list: List, next: Page<List['items'][number]>): List {
    return { ...list, ...withPage(list, next) }
  }

  /** Changes the list as it stands now, if there is one. */
  protected change(change: (list: List) => List): void {
    const { state } = this
    if (state.value) this.state = { ...state, value: change(state.value) }
  }
}
