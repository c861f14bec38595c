import { useModal } from '~/design_system/overlays/use_modal'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconDelete from '~icons/ic/round-delete-outline'
import { type ListingsController, listingsControllerProvider } from './listings_controller'

export const useListingsController = (): ListingsController => useContainer().read(listingsControllerProvider.notifier)

export const useListingsState = () => useProvider(listingsControllerProvider)

export function useConfirmDeletion() {
  const showModal = useModal()
  return (title: string, body: string) =>
    showModal('listing-delete', nav =>
      showZConfirm(nav, { icon: IconDelete, title, body, confirmLabel: 'حذف', destructive: true }),
    )
}
