import { aiOrdersProvider } from '~/core/ai_tools/ai_runs'
import { isJobActive } from '~/core/ai_tools/ai_tools_models'
import { useProvider } from '~/platform/providers/react'
import { useStore } from '~/platform/state/store'
import { studioRunsProvider } from '../data/studio_runs'
import { jobKey, type ListingStudioController } from './listing_studio_controller'

/** The job of the present selection. It is also active while its order is under way. */
export function useStudioJob(studio: ListingStudioController) {
  const key = useStore(studio, jobKey)
  const job = useProvider(studioRunsProvider, runs => runs[key]?.job)
  const isOrdering = useProvider(aiOrdersProvider, keys => keys.includes(key))
  return { job, isActive: isOrdering || isJobActive(job) }
}
