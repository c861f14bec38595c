import { useCallback } from 'react'
import { modalQueueProvider } from '~/design_system/overlays/modal_queue'
import type { Navigator } from '~/platform/navigation/navigator'
import { useContainer } from '~/platform/providers/react'
import { useLifetime } from '~/platform/state/latest'

type ListingModalId = `listing-${'video' | 'location' | 'filters' | 'history' | 'delete' | 'bulk-delete'}`

/**
 * Opens a sheet or a dialog when the modal queue's turn comes: `listingModal('listing-delete', nav => showZDialog(…))`.
 * Answers with nothing when the same modal is already asked for, or when its caller has gone before its turn.
 */
export type ListingModal = <T>(id: ListingModalId, open: (nav: Navigator) => Promise<T>) => Promise<T | undefined>

export function useListingModal(): ListingModal {
  const container = useContainer()
  const caller = useLifetime()
  return useCallback(
    (id, open) =>
      container.read(modalQueueProvider).ask(id, async nav => (caller.signal.aborted ? undefined : open(nav))),
    [container, caller],
  )
}
