import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { openApp } from '~/testing/open_app'
import { withSmallCamera } from '~/testing/small_camera'
import type { Account } from '../../../../server/seeds/account'
import { contentSettingsOf } from '../../../../server/seeds/content_settings'
import { uploadsOf } from '../../../../server/seeds/media'
import {
  AREA,
  BIO,
  button,
  EXTRAS,
  FINISH,
  field,
  HEADLINE,
  isOnStep,
  NAME,
  NEVER_SAY,
  PUBLISH,
  pickPhoto,
  RECORD,
  SLOW,
  saveAndReach,
  shows,
} from './wizard_testing'

const NUMBER = '09351112233'
const PASSWORD = 'my-own-key'

const labelled = (label: string) => page.getByLabelText(label, { exact: true })

test('a new agent signs in by code, sets the page up and publishes it, signs out and returns by password', async () => {
  const { server, log, nav } = await openApp('/', { as: null })
  await labelled('شماره موبایل').fill(NUMBER, SLOW)
  await button('ورود با کد پیامکی').click()
  await button('دریافت کد تأیید').click()
  await expect.element(labelled('کد تأیید')).toHaveFocus()
  await userEvent.keyboard(log.at(-1)?.slice(-6) ?? '')
  await labelled('تکرار رمز عبور').fill(PASSWORD)
  await labelled('رمز عبور').fill(PASSWORD)
  await button('ذخیره و ادامه').click()
  await page.getByRole('checkbox').click(SLOW)
  await button('پذیرش و ورود به پنل').click()

  await isOnStep(1)
  await field(NAME).fill('سارا رادان')
  await field(HEADLINE).fill('مشاور املاک ونک')
  await field(BIO).fill('پنج سال تجربه در ونک')
  await button(EXTRAS).click()
  await pickPhoto()
  await expect.element(button('حذف عکس')).toBeVisible()
  await recordIntro()
  await saveAndReach(2)
  await button('تهران').click()
  await field(AREA).fill('ونک')
  await button('افزودن').click()
  await saveAndReach(3)
  await button('صدای مرد').click()
  await saveAndReach(4)
  await field(NEVER_SAY).fill('سیاست')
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

  await button('شروع کار با زولوان').click(SLOW)
  await page.getByRole('navigation').getByText('بیشتر').click(SLOW)
  await expect.element(page.getByText('سارا رادان'), SLOW).toBeVisible()
  await button('خروج از حساب').click()
  await page.getByRole('dialog').getByRole('button', { name: 'خروج' }).click()
  await labelled('شماره موبایل').fill(NUMBER)
  await labelled('رمز عبور').fill(PASSWORD)
  await button('ورود با رمز عبور').click()
  await expect.poll(() => nav.url).toBe('/')
}, 240_000)

async function recordIntro() {
  withSmallCamera()
  await button(RECORD).click()
  await button('فعال‌سازی دوربین جلو').click(SLOW)
  await button('شروع ضبط').click(SLOW)
  await expect.element(page.getByRole('timer'), SLOW).toHaveTextContent(/^[^۰].* از ۴۵ ثانیه/)
  await button('پایان ضبط').click()
  await button('تأیید و بارگذاری').click(SLOW)
  await expect.element(button('حذف ویدیو'), SLOW).toBeVisible()
}
