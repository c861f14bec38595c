import { expect, test } from 'vitest'
import { creditMeterBalanceProvider } from '~/core/plan/credit_balance_provider'
import { setTextScale } from '~/testing/device'
import { openApp } from '~/testing/open_app'
import { pullToRefresh } from '~/testing/pull_to_refresh'
import { subscriptionOf } from '../../../../server/seeds/plan'

test('the More page shows who is signed in, and a pull fetches profile, plan and credits again', async () => {
  const { screen, account, nav } = await openApp('/more')
  const header = screen.getByTestId('profile-header')
  const meter = screen.getByTestId('credit-meter')
  await expect.element(header.getByText('مریم احمدی')).toBeVisible()
  await expect.element(meter).toHaveTextContent(/۱,۶۴۰ از ۲,۴۰۰.*۱,۵۰۰ اعتبار ماندگار.*شارژ بعدی/)

  account.profile.full_name = 'مریم سپهری'
  Object.assign(subscriptionOf(account), { planId: 'steady', monthlyUsed: 182 })
  await pullToRefresh()
  await expect.element(header).toHaveTextContent(/مریم سپهری.* · تهران.*گام پایدار/)
  await expect.element(meter.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '39')

  await meter.click()
  expect(nav.url).toBe('/billing')
})

test('the credit meter leaves out an unreadable recharge date, and disappears when the balance fails', async () => {
  const { screen, server, container } = await openApp('/more', {
    prepare: (_, account) => Object.assign(subscriptionOf(account), { monthEnd: '' }),
  })
  const meter = screen.getByTestId('credit-meter')
  await expect.element(meter).toBeVisible()
  await expect.element(meter).not.toHaveTextContent('شارژ بعدی')

  server.switches.failNext('GET /me/credits')
  container.invalidate(creditMeterBalanceProvider)
  await expect.element(meter).not.toBeInTheDocument()
})

test('a search leaves only its rows, and clearing it brings all back without a new call', async () => {
  const { screen, server } = await openApp('/more')
  const field = screen.getByRole('textbox')
  const clear = screen.getByRole('button', { name: 'پاک کردن' })
  await field.fill(' ')
  await expect.element(clear).toBeVisible()
  await expect.element(screen.getByTestId('credit-meter')).toBeVisible()

  await field.fill('کارت')
  await expect.element(screen.getByRole('main')).toHaveTextContent(/^بیشترحضور آنلاینکارت ویزیت آنلاین.*کیوآر$/)
  await expect.element(field).toHaveFocus()

  await field.fill('هیچ')
  await expect.element(screen.getByText('بخشی پیدا نشد')).toBeVisible()
  await clear.last().click()
  await expect.element(screen.getByTestId('credit-meter')).toBeVisible()
  expect(server.received('GET /me/credits')).toHaveLength(1)
})

test('a locked row names its plan and still opens; the ads row never does', async () => {
  const { screen, nav } = await openApp('/more', { as: 'basicPlan' })
  const row = screen.getByRole('button', { name: /تقویم محتوا.*گام پایدار/ })
  await expect.element(screen.getByRole('button', { name: /تبلیغات/ })).toBeDisabled()
  await row.getByText('گام پایدار').click({ button: 'right' })
  await expect.element(screen.getByRole('tooltip')).toHaveTextContent('از پلن «گام پایدار» در دسترس است')
  await row.click()
  expect(nav.url).toBe('/content-calendar')
  nav.back()
  expect(nav.url).toBe('/more')
})

test('the appearance is applied and stored, and its options stack when the text grows', async () => {
  const { screen, preferences } = await openApp('/more')
  const top = (name: string) => screen.getByRole('button', { name, exact: true }).element().getBoundingClientRect().top
  await screen.getByRole('button', { name: 'تیره' }).click()
  expect([document.documentElement.dataset.theme, preferences.get('zolevane.theme_mode')]).toEqual(['dark', 'dark'])
  expect(top('روشن')).toBe(top('سیستم'))

  setTextScale(1.4)
  await expect.poll(() => top('روشن') > top('سیستم')).toBe(true)
  await screen.getByRole('button', { name: 'روشن', exact: true }).click()
  expect(document.documentElement.dataset.theme).toBe('light')
})

test('signing out needs a confirmation', async () => {
  const { screen, nav, server } = await openApp('/more')
  const ask = () => screen.getByRole('button', { name: 'خروج از حساب' }).click()
  await ask()
  await expect.element(screen.getByRole('dialog')).toBeVisible()
  nav.back()
  await ask()
  expect(server.received('POST /auth/logout')).toEqual([])

  await screen.getByRole('dialog').getByRole('button', { name: 'خروج' }).click()
  await expect.poll(() => nav.url).toBe('/login')
  expect(server.received('POST /auth/logout')).toHaveLength(1)
})
