import { expect, test, vi } from 'vitest'
import { ZToast } from '~/design_system/overlays/z_toast'
import { demoContainer } from '~/testing/demo_container'
import { contactsOf } from '../../../../../server/seeds/contacts'
import { contactsRepositoryProvider } from '../../data/contacts_repository'
import { ImportController } from './import_controller'

test.each([
  ['lost', true, '۲ مخاطب در فهرست شماست؛ ۰ نامعتبر'],
  ['a refusal', false, '۲ مخاطب اضافه شد؛ ۰ تکراری و ۰ نامعتبر'],
])('an import whose first answer was %s tells in the end what became of its contacts', async (_, isLost, text) => {
  const toast = vi.spyOn(ZToast, 'success')
  const { container, server, account } = demoContainer()
  const before = contactsOf(account).length
  const file = new File(['name,phone\nنگار,09351110001\nعلی,09351110002'], 'a.csv')
  const preview = await container.read(contactsRepositoryProvider).preview(file)
  const controller = new ImportController(container)
  if (isLost) server.switches.loseNextAnswer('POST /contacts/import')
  else {
    server.switches.failNext('POST /contacts/import', { status: 500 })
    expect(await controller.confirm(preview)).toBe(false)
  }
  expect(await controller.confirm(preview)).toBe(true)
  expect([contactsOf(account).length - before, toast.mock.lastCall?.[0]]).toEqual([2, text])
})
