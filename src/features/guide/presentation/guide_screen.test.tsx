import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { launcher } from '~/platform/device/launcher'
import { frames } from '~/testing/device'
import { button, shows, tap, textbox } from '~/testing/locators'
import { openApp } from '~/testing/open_app'

const search = (text: string) => textbox(/دنبال چه چیزی/).fill(text)
const chooseTab = (id: string) => page.getByTestId(`guide-tab-${id}`).click()
const opened = () =>
  page
    .getByRole('button', { expanded: true })
    .elements()
    .map(header => header.parentElement?.dataset.testid)
const areOpen = (...ids: string[]) => expect.poll(opened).toEqual(ids)
const toggle = (route: string) => page.getByTestId(route).getByRole('button').first().click()

test('a search opens what it finds, and what is closed by hand stays so until the search ends', async () => {
  await openApp('/guide')
  await expect.element(page.getByTestId('guide-tabs')).toHaveTextContent(/۲۴.*۵.*۲۵/)
  await search('  ')
  await expect.element(button('پاک‌کردن جست‌وجو')).toBeVisible()
  await areOpen()
  await search('اوج گ')
  await areOpen('/filing', '/ads', '/billing')
  await expect.element(page.getByTestId('/ads')).toHaveTextContent(/از پلن اوج‌گیر.*به‌زودی/)
  expect(button('رفتن به صفحه').elements()).toHaveLength(2)
  await toggle('/filing')
  await search('اوج گیر')
  await areOpen('/ads', '/billing')
  await tap('پاک‌کردن جست‌وجو')
  await areOpen()
  await search('اوج گیر')
  await areOpen('/filing', '/ads', '/billing')
})

test('one question is open at a time; it outlasts a search but not a change of tab, and support is always offered', async () => {
  const open = vi.spyOn(launcher, 'open').mockReturnValue(true)
  const question = 'راهنمای هر صفحه کجاست؟'
  await openApp('/guide')
  await chooseTab('faq')
  await tap('از کجا شروع کنم؟')
  await tap(question)
  await areOpen(question)
  await search('zzz')
  await shows('پرسشی با این عبارت نیست')
  await tap(/۰۲۱-۰۰۰۰۱۲۳۴/)
  expect(open).toHaveBeenCalledWith('tel:+982100001234')
  await page.getByTestId('guide-empty-clear').click()
  await areOpen(question)
  await chooseTab('concepts')
  await shows('قفل امکانات یعنی چه؟')
  await chooseTab('faq')
  await expect.element(button(question)).toHaveAttribute('aria-expanded', 'false')
})

test('the tabs keep their place when the keyboard closes, however little the search has found', async () => {
  const { innerWidth: width, innerHeight: height } = window
  onTestFinished(() => page.viewport(width, height))
  await page.viewport(width, 420)
  await openApp('/guide')
  await search('zzz')
  const strip = page.getByRole('tablist').element()
  strip.closest('.scroller')?.scrollTo(0, 400)
  await chooseTab('concepts')
  const { top } = strip.getBoundingClientRect()
  await page.viewport(width, 740)
  await frames()
  expect(strip.getBoundingClientRect().top).toBe(top)
})

test('a link stacks its page over the guide, or switches to its tab', async () => {
  const { nav } = await openApp('/guide')
  await chooseTab('start')
  await button('شروع').nth(1).click()
  await shows('تلگرام')
  await page.getByRole('button', { name: 'بازگشت' }).last().click()
  await expect.poll(() => nav.url).toBe('/guide')
  await chooseTab('pages')
  await toggle('/filing')
  await tap('رفتن به صفحه')
  await expect.poll(() => nav.url).toBe('/filing')
})
