import { expect, test, vi } from 'vitest'
import { ZToast } from '~/design_system/overlays/z_toast'
import { demoContainer } from '~/testing/demo_container'
import { contactsOf } from '../../../../../server/seeds/contacts'
import { contactsRepositoryProvider } from '../../data/contacts_repository'
import { ImportController } from './import_controller'

test('an import whose answer was lost reports the contacts that are there', async () => {
  const toast = vi.spyOn(ZToast, 'success')
  const { container, server, account } = demoContainer()
  const before = contactsOf(account).length
  const file = new File(['name,phone\nنگار,09351110001\nعلی,09351110002'], 'a.csv')
  const preview = await container.read(contactsRepositoryProvider).preview(file)
  server.switches.loseNextAnswer('POST /contacts/import')
  expect(await new ImportController(container).confirm(preview)).toBe(true)
  expect([contactsOf(account).length - before, toast.mock.lastCall?.[0]]).toEqual([
    2,
    '۲ مخاطب در فهرست شماست؛ ۰ نامعتبر',
  ])
})
