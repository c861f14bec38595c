import type { Page } from '../network/api_client'

/** A list that grows by a page at a time. */
export interface PagedList<T extends { id: string } = { id: string }> {
  readonly items: readonly T[]
  readonly total: number
  /** The page that was loaded last. */
  readonly page: number
  readonly hasMore: boolean
  readonly loadingMore: boolean
  readonly loadMoreError: unknown
}

export const EMPTY_LIST: PagedList<never> = {
  items: [],
  total: 0,
  page: 1,
  hasMore: false,
  loadingMore: false,
  loadMoreError: undefined,
}

/** Appends the items that are new: when the server's list has grown at its head, a page repeats some. */
export function withPage<T extends { id: string }>(list: PagedList<T>, next: Page<T>): PagedList<T> {
  const listed = new Set(list.items.map(item => item.id))
  return {
    ...EMPTY_LIST,
    items: [...list.items, ...next.items.filter(item => !listed.has(item.id))],
    total: next.total,
    page: next.page,
    hasMore: next.items.length > 0 && next.page * next.pageSize < next.total,
  }
}
