import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { button, field, shows, textbox } from '~/testing/locators'
import { openApp } from '~/testing/open_app'
import { withSmallCamera } from '~/testing/small_camera'
import type { Account } from '../../../../server/seeds/account'
import { contentSettingsOf } from '../../../../server/seeds/content_settings'
import { uploadsOf } from '../../../../server/seeds/media'
import {
  AREA,
  BIO,
  EXTRAS,
  FINISH,
  HEADLINE,
  isOnStep,
  NAME,
  NEVER_SAY,
  PUBLISH,
  pickPhoto,
  RECORD,
  saveAndReach,
} from './wizard_testing'

const NUMBER = '09351112233'
const PASSWORD = 'my-own-key'

test('a new agent signs in by code, sets the page up and publishes it, signs out and returns by password', async () => {
  const { server, log, nav } = await openApp('/', { as: null })
  await field('شماره موبایل').fill(NUMBER)
  await button('ورود با کد پیامکی').click()
  await button('دریافت کد تأیید').click()
  await expect.element(field('کد تأیید')).toHaveFocus()
  await userEvent.keyboard(log.at(-1)?.slice(-6) ?? '')
  await field('تکرار رمز عبور').fill(PASSWORD)
  await field('رمز عبور').fill(PASSWORD)
  await button('ذخیره و ادامه').click()
  await page.getByRole('checkbox').click()
  await button('پذیرش و ورود به پنل').click()

  await isOnStep(1)
  await textbox(NAME).fill('سارا رادان')
  await textbox(HEADLINE).fill('مشاور املاک ونک')
  await textbox(BIO).fill('پنج سال تجربه در ونک')
  await button(EXTRAS).click()
  await pickPhoto()
  await expect.element(button('حذف عکس')).toBeVisible()
  await recordIntro()
  await saveAndReach(2)
  await button('تهران').click()
  await textbox(AREA).fill('ونک')
  await button('افزودن').click()
  await saveAndReach(3)
  await button('صدای مرد').click()
  await saveAndReach(4)
  await textbox(NEVER_SAY).fill('سیاست')
  await saveAndReach(5)
  await shows('https://zolvane.example/agent/sara-radan')
  await button(PUBLISH).click()
  await button(FINISH).click()

  const account = server.demo.accounts.find(({ mobile }) => mobile === NUMBER) as Account
  const { profile } = account
  expect(profile).toMatchObject({ bio: 'پنج سال تجربه در ونک', neighborhoods: [{ name: 'ونک' }], is_published: true })
  const typeOf = (url: string | null) => uploadsOf(server.demo).get(url ?? '')?.type
  expect([profile.avatar_url, profile.intro_video_url].map(typeOf)).toEqual(['image/png', 'video/mp4'])
  expect(contentSettingsOf(account)).toMatchObject({ voice: 'male', never_say: ['سیاست'] })

  await page.getByRole('navigation').getByText('بیشتر').click()
  await expect.element(page.getByText('سارا رادان')).toBeVisible()
  await button('خروج از حساب').click()
  await page.getByRole('dialog').getByRole('button', { name: 'خروج' }).click()
  await field('شماره موبایل').fill(NUMBER)
  await field('رمز عبور').fill(PASSWORD)
  await button('ورود با رمز عبور').click()
  await expect.poll(() => nav.url).toBe('/')
})

async function recordIntro() {
  withSmallCamera()
  await button(RECORD).click()
  await button('فعال‌سازی دوربین جلو').click()
  await button('شروع ضبط').click()
  await expect.element(page.getByRole('timer')).toHaveTextContent(/^[^۰].* از ۴۵ ثانیه/)
  await button('پایان ضبط').click()
  await button('تأیید و بارگذاری').click()
  await expect.element(button('حذف ویدیو')).toBeVisible()
}
