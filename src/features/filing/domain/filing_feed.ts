import { PAGE_SIZE } from '../data/filing_api'
import { adStillMatches, type FilingFilters, withKnownNeighborhoods } from './filing_filters'
import type { FilingAd, FilingAdsPage, FilingArea, FilingPersonalPatch, FilingPrecision } from './filing_models'
import { marksOf } from './filing_models'
import { areaKey } from './filing_rules'

/** All that decides which ads the server sends. */
export interface FeedQuery {
  readonly areaKeys: readonly string[]
  readonly precision: FilingPrecision
  readonly filters: FilingFilters
}

export function feedQuery({ areas }: FilingArea, precision: FilingPrecision, filters: FilingFilters): FeedQuery {
  const neighborhoodIds = areas.map(area => area.neighborhoodId)
  return { areaKeys: areas.map(areaKey), precision, filters: withKnownNeighborhoods(filters, neighborhoodIds) }
}

export interface FilingFeed {
  /** Tells this list from those loaded before and after it. */
  readonly generation: number
  readonly query: FeedQuery
  readonly items: readonly FilingAd[]
  readonly total: number
  /** The page that was loaded last. */
  readonly page: number
  readonly exhausted: boolean
  readonly loadingMore: boolean
  readonly loadMoreError: unknown
  /** The ads whose marks are being saved. */
  readonly pendingIds: readonly string[]
}

export function emptyFeed(generation: number, query: FeedQuery): FilingFeed {
  return {
    generation,
    query,
    items: [],
    total: 0,
    page: 1,
    exhausted: true,
    loadingMore: false,
    loadMoreError: null,
    pendingIds: [],
  }
}

/** The server pages the filtered list, and that has become shorter by the ads that marks took out of it. */
export function nextPage({ page }: FilingFeed, removedCount: number): number {
  return Math.max(0, Math.floor((page * PAGE_SIZE - removedCount) / PAGE_SIZE)) + 1
}

/** Appends the ads that are new. The answer may be older than a mark: `removedIds` are neither let in nor counted. */
export function withPage(feed: FilingFeed, page: number, answer: FilingAdsPage, removedIds: Iterable<string> = []) {
  const listed = new Set(feed.items.map(ad => ad.id))
  const removed = new Set([...feed.pendingIds, ...removedIds])
  const unlisted = answer.items.filter(ad => !listed.has(ad.id))
  const added = unlisted.filter(ad => !removed.has(ad.id))
  return {
    ...feed,
    items: [...feed.items, ...added],
    total: answer.total - (unlisted.length - added.length),
    page,
    exhausted: answer.items.length < PAGE_SIZE || answer.page * PAGE_SIZE >= answer.total,
    loadingMore: false,
  } satisfies FilingFeed
}

export const adById = (feed: FilingFeed | undefined, id: string): FilingAd | null =>
  feed?.items.find(ad => ad.id === id) ?? null

/** Changes the marks of an ad as it stands in the list; it leaves the list when it no longer matches the filters. */
export function withMarks(feed: FilingFeed, id: string, patch: FilingPersonalPatch): FilingFeed {
  const ad = adById(feed, id)
  if (!ad) return feed
  const marked = { ...ad, personal: { ...marksOf(ad), ...patch } }
  return adStillMatches(marked, feed.query.filters)
    ? { ...feed, items: feed.items.map(item => (item === ad ? marked : item)) }
    : { ...feed, items: feed.items.filter(item => item !== ad), total: Math.max(0, feed.total - 1) }
}

export function withAdBack(feed: FilingFeed, ad: FilingAd, index: number): FilingFeed {
  return { ...feed, items: feed.items.toSpliced(index, 0, ad), total: feed.total + 1 }
}

/** The patch that takes `patch` back, and touches no other mark. */
export function undoOf(patch: FilingPersonalPatch, ad: FilingAd): FilingPersonalPatch {
  return Object.fromEntries(Object.entries(marksOf(ad)).filter(([mark]) => mark in patch))
}
