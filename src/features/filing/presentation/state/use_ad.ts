import { useProvider } from '~/platform/providers/react'
import { filingAdActionsProvider } from './filing_actions'
import { filingAdProvider } from './filing_feed_notifier'

export const useAd = (id: string) => useProvider(filingAdProvider(id))

export const useAdActions = () => useProvider(filingAdActionsProvider)
