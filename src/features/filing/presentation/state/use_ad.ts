import { type AsyncValue, loading, provider } from '~/platform/providers/container'
import { useProvider } from '~/platform/providers/react'
import type { FilingFeed } from '../../domain/filing_feed'
import { filingAdActionsProvider } from './filing_actions'
import { filingAdProvider, filingFeedProvider } from './filing_feed_notifier'

/** Of the card that a skeleton draws. It must not start the feed, which may still be locked. */
export const SAMPLE_AD_ID = 'skeleton-sample'
const noFeedProvider = provider((): AsyncValue<FilingFeed> => loading)

export const useAd = (id: string) => useProvider(filingAdProvider(id))

export const useAdActions = () => useProvider(filingAdActionsProvider)

/** Whether a change of the ad's marks is being saved. */
export function useIsPending(id: string): boolean {
  const source = id === SAMPLE_AD_ID ? noFeedProvider : filingFeedProvider
  return useProvider(source, feed => feed.value?.pendingIds.includes(id) ?? false)
}
