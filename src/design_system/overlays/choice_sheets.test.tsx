import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { openApp } from '~/testing/open_app'
import { showZMenuSheet } from './z_menu_sheet'
import { showZOptionSheet } from './z_option_sheet'
import { showZSearchSheet } from './z_search_sheet'

const CITIES = ['تهران', 'تبریز', 'شیراز'].map((label, value) => ({ label, value }))

test('a menu sheet answers with the tapped action, never with a disabled one', async () => {
  const { nav, screen } = await openApp('/more')
  const items = [
    { value: 'edit', label: 'ویرایش', enabled: false },
    { value: 'delete', label: 'حذف', destructive: true },
  ]
  const chosen = showZMenuSheet(nav, { title: 'کارها', items })
  await screen.getByTestId('menu-edit').click({ force: true })
  await screen.getByTestId('menu-delete').click()
  expect(await chosen).toBe('delete')
})

test('an option sheet marks the present choice, and its search narrows the list', async () => {
  const { nav, screen } = await openApp('/more')
  const matches = (label: string, search: string) => label.includes(search)
  const chosen = showZOptionSheet(nav, { title: 'شهر', options: CITIES, selected: 1, matches })
  await expect.element(screen.getByTestId('option-1')).toHaveAttribute('aria-current', 'true')
  const search = screen.getByRole('dialog').getByRole('textbox')
  await search.fill('رشت')
  await expect.element(screen.getByText('موردی پیدا نشد')).toBeVisible()
  await search.fill('ته')
  await screen.getByRole('button', { name: 'تهران' }).click()
  expect(await chosen).toBe(0)
})

test('on a phone on its side, a search sheet shows its whole field above the keyboard', async () => {
  const { nav, screen } = await openApp('/more')
  onTestFinished(() => page.viewport(390, 844))
  await page.viewport(640, 180)
  void showZSearchSheet(nav, { title: 'ملک', hint: 'جست‌وجو', emptyText: 'نیست', find: () => [], row: () => null })
  await expect.element(screen.getByRole('dialog').getByRole('textbox')).toBeInViewport({ ratio: 1 })
})
