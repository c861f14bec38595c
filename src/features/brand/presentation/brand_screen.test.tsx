import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { button, dialogButton, shows, showsPart, tap, textbox } from '~/testing/locators'
import { openApp } from '~/testing/open_app'
import { pickNext } from '~/testing/pick_file'
import { readSeededFile } from '../../../../server/read_file'
import { contentSettingsOf } from '../../../../server/seeds/content_settings'
import { LOGO_PATH } from '../../../../server/seeds/files'
import { brandSettingsProvider } from '../data/brand_settings_provider'

const SAVE = 'ذخیرهٔ تغییرات'
const SAVED = 'تنظیمات برند ذخیره شد.'
const neverSay = textbox('فهرست «هرگز نگو»')

test('a save waits for the logo, and keeps what the web panel changed meanwhile', async () => {
  const { account, container, server } = await openApp('/brand')
  await shows('تغییری نداده‌اید.')
  await container.refresh(brandSettingsProvider)
  await tap('صدای مرد')
  server.switches.dropNext('POST /media')
  void pickNext(new File([await readSeededFile(LOGO_PATH)], 'logo.png'))
  await tap('تغییر')
  await page.getByRole('dialog').getByText('گالری').click()
  const upload = server.switches.holdNext('POST /media')
  await tap('تلاش دوباره')
  await shows('تا پایان بارگذاری لوگو صبر کنید.')
  await expect.element(button(SAVE)).toBeDisabled()
  upload.release()

  const settings = contentSettingsOf(account)
  const before = { ...Object.assign(settings, { brand_color: '#000000', never_say: ['تازه'], unknown: [{}] }) }
  server.switches.loseNextAnswer('PATCH /content/settings')
  await tap(SAVE)
  await shows(SAVED)
  await expect.element(button(SAVE)).toBeDisabled()
  await expect.element(page.getByText('تغییری نداده‌اید.')).not.toBeInTheDocument()
  expect(settings.brand_logo_url).not.toBe(LOGO_PATH)
  expect(settings).toEqual({ ...before, voice: 'male', brand_logo_url: expect.stringMatching(/\.png$/) })
  await expect
    .poll(() => container.read(brandSettingsProvider).value?.text('brand_logo_url'))
    .toBe(settings.brand_logo_url)
})

test('a refused save keeps the form, and leaving asks until it is saved', async () => {
  const { account, nav } = await openApp('/brand', {
    prepare: server => server.switches.failNext('GET /content/settings', { status: 503 }),
  })
  await tap('تلاش دوباره')
  await tap('حذف عکس')
  await neverSay.fill('ب'.repeat(101))
  await tap(SAVE)
  await expect.element(neverSay).toHaveAttribute('aria-invalid', 'true')
  await tap('بازگشت')
  await dialogButton('ادامهٔ ویرایش').click()
  await neverSay.fill('سیاست، رقبا\nسیاست')
  await tap(SAVE)
  await shows(SAVED)
  expect(contentSettingsOf(account)).toMatchObject({ brand_logo_url: '', never_say: ['سیاست', 'رقبا'] })
  await tap('بازگشت')
  await expect.poll(() => nav.url).toBe('/more')
})

test('if the plan has no brand settings, the page says so and saves nothing', async () => {
  await openApp('/brand', { as: 'basicPlan' })
  await showsPart('از پلن «چهره‌نما»')
  await expect.element(neverSay).toBeDisabled()
  await expect.element(button(SAVE)).toBeDisabled()
})
