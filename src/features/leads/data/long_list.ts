import type { Page } from '~/core/network/api_client'
import { EMPTY_LIST, type PagedList, withPage } from '~/core/paging/paged_list'
import { PagedNotifier } from '~/core/paging/paged_notifier'
import type { Ref } from '~/platform/providers/container'

/** A paged list that keeps its length: a reload reads every page that stands, one after another. */
export abstract class LongList<T extends { id: string }> extends PagedNotifier<PagedList<T>> {
  protected abstract read(page: number, ref: Ref): Promise<Page<T>>

  async build(ref: Ref): Promise<PagedList<T>> {
    let list: PagedList<T> = EMPTY_LIST
    try {
      for (let page = 1; page <= this.#wantedPages; page++) list = withPage(list, await this.read(page, ref))
      return list
    } catch (error) {
      if (!ref.signal.aborted) this.change(now => ({ ...now, loadingMore: false }))
      throw error
    }
  }

  /** During a reload, and after a failed one, the next page comes with the others. */
  override async loadMore(): Promise<void> {
    const { isLoading, error } = this.state
    if (!isLoading && error === undefined) return super.loadMore()
    this.change(now => ({ ...now, loadingMore: true }))
    if (!isLoading) this.ref.invalidateSelf()
  }

  protected readNext({ page }: PagedList<T>): Promise<Page<T>> {
    return this.read(page + 1, this.ref)
  }

  get #wantedPages(): number {
    const list = this.state.value
    return list ? list.page + Number(list.loadingMore) : 1
  }
}
