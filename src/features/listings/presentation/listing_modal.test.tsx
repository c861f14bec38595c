import { expect, test, vi } from 'vitest'
import { modalQueueProvider } from '~/design_system/overlays/modal_queue'
import { openComponent } from '~/testing/open_app'
import { type ListingModal, useListingModal } from './listing_modal'

test('a modal is not asked for twice, and is not shown when its page has gone before its turn', async () => {
  let listingModal!: ListingModal
  const { container, nav, screen } = await openComponent(() => {
    listingModal = useListingModal()
    return <main>صفحه</main>
  })
  const page = screen.getByText('صفحه', { exact: true })
  await expect.element(page).toBeVisible()
  let closeOther = () => {}
  container.read(modalQueueProvider).enqueue('other', () => new Promise<void>(resolve => (closeOther = resolve)))
  const open = vi.fn(async () => 'shown')
  const waiting = listingModal('listing-delete', open)
  expect(await listingModal('listing-delete', open)).toBeUndefined()

  nav.back()
  await expect.element(page).not.toBeInTheDocument()
  closeOther()
  expect(await waiting).toBeUndefined()
  expect(open).not.toHaveBeenCalled()
})
