import { type Container, provider } from '~/platform/providers/container'
import { isEqual } from '~/platform/providers/graph'
import { feedQuery } from '../../domain/filing_feed'
import { filingFeedProvider } from './filing_feed_notifier'
import {
  filingAreaProvider,
  filingFiltersProvider,
  filingOptionsProvider,
  filingPrecisionProvider,
  filingSettingsProvider,
} from './filing_providers'

type FilingListView =
  | { status: 'loading' }
  | { status: 'failed'; error: unknown }
  | { status: 'empty' }
  | { status: 'ads'; ids: readonly string[] }

/** What the list shows. It holds only the ads' ids, so a changed mark does not draw the list again. */
export const filingListViewProvider = provider((ref): FilingListView => {
  const { value: area } = ref.watch(filingAreaProvider)
  const options = ref.watch(filingOptionsProvider)
  if (!area || (!options.value && options.error === undefined)) return { status: 'loading' }
  const { value: feed, error, isLoading } = ref.watch(filingFeedProvider)
  if (error !== undefined) return isLoading ? { status: 'loading' } : { status: 'failed', error }
  const wanted = feedQuery(area, ref.watch(filingPrecisionProvider), ref.watch(filingFiltersProvider))
  // A refresh keeps the cards; the answer to other filters, areas or another precision would mislead.
  if (!feed || (isLoading && !isEqual(feed.query, wanted))) return { status: 'loading' }
  if (feed.items.length === 0 && !feed.hasMore) return { status: 'empty' }
  return { status: 'ads', ids: feed.items.map(ad => ad.id) }
})

/** Without the names the feed shows the server's ids, and no button there asks for them again. */
export function retryOptions(container: Container): void {
  if (container.read(filingOptionsProvider).error !== undefined) container.invalidateIdle(filingOptionsProvider)
}

/** The feed fails at once for as long as its area has failed, so that is asked for again too. */
export function retryFeed(container: Container): void {
  const hasAreaFailed = container.read(filingAreaProvider).error !== undefined
  container.invalidate(...(hasAreaFailed ? [filingAreaProvider] : []), filingFeedProvider)
}

/** Ends when the new first page is there, or has failed: the list shows that. */
export function refreshFeed(container: Container): Promise<unknown> {
  container.invalidate(filingAreaProvider, filingOptionsProvider, filingSettingsProvider)
  return container.reload(filingFeedProvider)
}
