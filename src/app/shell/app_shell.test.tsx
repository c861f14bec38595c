import { expect, test } from 'vitest'
import { shellNavHiddenProvider } from '~/core/routing/shell_nav_hidden'
import { BLANK } from '~/testing/blank_routes'
import { withKeyboard } from '~/testing/device'
import { heading } from '~/testing/locators'
import { openApp } from '~/testing/open_app'

test('a tab comes back as it was left, but a tap on the current tab or on More opens its first page', async () => {
  const { screen, nav } = await openApp('/leads?tab=funnel')
  const tap = (name: string) => screen.getByRole('navigation').getByRole('button', { name }).click()
  void nav.push(BLANK)
  await tap('مخاطبان')
  expect(nav.url).toBe('/contacts')
  await expect.element(heading('مخاطبان')).toHaveFocus()
  await tap('سرنخ')
  expect(nav.url).toBe(BLANK)
  await tap('سرنخ')
  expect(nav.url).toBe('/leads')
  nav.go('/billing/payment')
  await tap('خانه')
  await tap('بیشتر')
  expect(nav.url).toBe('/more')
})

test('with the tab bar hidden, back still leads home and then out of the app', async () => {
  const { screen, nav, container } = await openApp('/contacts')
  await expect.element(screen.getByRole('navigation')).toBeVisible()
  container.read(shellNavHiddenProvider.notifier).set(true)
  await expect.element(screen.getByRole('navigation')).not.toBeInTheDocument()
  nav.back()
  expect([nav.url, nav.canGoBack]).toEqual(['/', false])
})

test('the tab bar is hidden while the on-screen keyboard is open', async () => {
  const { screen } = await openApp('/account/security')
  await screen.getByLabelText('رمز عبور فعلی').click()
  await withKeyboard()
  await expect.element(screen.getByRole('navigation')).not.toBeInTheDocument()
  await screen.viewport(390, 844)
  await expect.element(screen.getByRole('navigation')).toBeVisible()
})
