import { useProvider } from '~/platform/providers/react'
import { filingAdActionsProvider } from './filing_actions'
import { filingAdProvider, filingFeedProvider } from './filing_feed_notifier'

export const useAd = (id: string) => useProvider(filingAdProvider(id))

export const useAdActions = () => useProvider(filingAdActionsProvider)

/** Whether a change of the ad's marks is being saved. */
export function useIsPending(id: string): boolean {
  return useProvider(filingFeedProvider, feed => feed.value?.pendingIds.includes(id) ?? false)
}
