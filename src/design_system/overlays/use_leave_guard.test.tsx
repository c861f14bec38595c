import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { unloadGuard } from '~/platform/device/unload_guard'
import { asksBeforeReload, swipe } from '~/testing/device'
import { tap } from '~/testing/locators'
import { openApp } from '~/testing/open_app'
import { showZPage, ZModalPageScaffold } from '../page/z_modal_page'
import { useLeaveGuard } from './use_leave_guard'
import { showZFormSheet } from './z_sheet'

const question = page.getByRole('dialog', { name: 'تغییرات ذخیره نشده' })
const form = page.getByRole('heading', { name: 'فرم', exact: true })

function Form(guard: Parameters<typeof useLeaveGuard>[0]) {
  useLeaveGuard(guard)
  return <ZModalPageScaffold title="فرم" />
}

test('a page above the tabs asks before back, its close button or a reload drops its work', async () => {
  const { nav } = await openApp('/more')
  const closed = showZPage(nav, () => <Form isDirty />)
  await expect.element(form).toBeVisible()
  await expect.poll(() => document.querySelector('nav')?.checkVisibility({ visibilityProperty: true })).toBe(false)
  expect(asksBeforeReload()).toBe(true)

  nav.back()
  await tap('ادامهٔ ویرایش')
  await expect.element(question).not.toBeInTheDocument()
  await tap('بستن')
  await tap('خروج بدون ذخیره')
  await closed
  await expect.poll(asksBeforeReload).toBe(false)
  expect([nav.url, nav.state.root]).toEqual(['/more', []])
})

test('a tap on the current tab asks about unsaved changes too, and `onLeave` replaces the usual way out', async () => {
  const { nav } = await openApp('/more')
  const onLeave = vi.fn()
  void nav.pushPage(() => <Form isDirty onLeave={onLeave} />)
  await expect.element(form).toBeVisible()
  nav.showFirst('more')
  await tap('خروج بدون ذخیره')
  await expect.poll(() => onLeave).toHaveBeenCalledOnce()
})

test('while a form is saving, back and close do nothing, and a reload asks first, but a phone call does not', async () => {
  const { nav } = await openApp('/more')
  void showZPage(nav, () => <Form isDirty={false} isSaving />)
  await tap('بستن')
  nav.back()
  expect(nav.state.root.map(entry => entry.kind)).toEqual(['page'])
  expect(asksBeforeReload()).toBe(true)
  unloadGuard.letPass()
  expect(asksBeforeReload()).toBe(false)
  await expect.poll(asksBeforeReload).toBe(true)
})

test('a form sheet is not dragged away, and closes by its button', async () => {
  const { nav } = await openApp('/more')
  const closed = showZFormSheet(nav, () => null, { title: 'فرم' })
  await expect.element(form).toBeVisible()
  await swipe(form.element(), 0, 600)
  expect(nav.top.kind).toBe('sheet')
  await tap('بستن')
  await closed
})
