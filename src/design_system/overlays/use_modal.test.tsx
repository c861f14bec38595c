import { expect, test, vi } from 'vitest'
import { openComponent } from '~/testing/open_app'
import { modalQueueProvider } from './modal_queue'
import { type ShowModal, useModal } from './use_modal'

test('a modal that already waits is not queued again, and is not shown if its page has gone by its turn', async () => {
  let showModal!: ShowModal
  const { container, nav, screen } = await openComponent(() => {
    showModal = useModal()
    return <main>صفحه</main>
  })
  const page = screen.getByText('صفحه', { exact: true })
  await expect.element(page).toBeVisible()
  let closeOther = () => {}
  container.read(modalQueueProvider).enqueue('other', () => new Promise<void>(resolve => (closeOther = resolve)))
  const open = vi.fn(async () => 'shown')
  const waiting = showModal('listing-delete', open)
  expect(await showModal('listing-delete', open)).toBeUndefined()

  nav.back()
  await expect.element(page).not.toBeInTheDocument()
  closeOther()
  expect(await waiting).toBeUndefined()
  expect(open).not.toHaveBeenCalled()
})
