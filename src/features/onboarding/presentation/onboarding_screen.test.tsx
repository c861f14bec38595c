import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { agentProfileProvider } from '~/core/account/agent_profile'
import { onboardingProvider } from '~/core/account/onboarding_provider'
import { swipe, withMotion } from '~/testing/device'
import { button, shows, textbox } from '~/testing/locators'
import { openApp } from '~/testing/open_app'
import type { Profile } from '../../../../server/seeds/account'
import { contentSettingsOf } from '../../../../server/seeds/content_settings'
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
  SAVE,
  saveAndReach,
} from './wizard_testing'

const BAD_PHONE = 'شماره موبایل معتبر نیست'

async function openWizard(step = 1, profile: Partial<Profile> = {}) {
  const app = await openApp('/onboarding', {
    prepare: (_, account) => Object.assign(account.profile, { avatar_url: null }, profile),
  })
  await isOnStep(step)
  return { ...app, sent: (path: string) => app.server.received(`PATCH ${path}`).map(call => call.body) }
}

test('a failed load says why, and its retry fetches both documents', async () => {
  const { server } = await openApp('/onboarding', {
    prepare: server => server.switches.failNext('GET /content/settings', { status: 403, message: 'بسته است' }),
  })
  await expect.element(page.getByRole('alert')).toHaveTextContent(/دریافت اطلاعات انجام نشد.*بسته است/)
  const held = server.switches.holdNext('GET /me')
  await button('تلاش دوباره').click()
  await expect.element(page.getByTestId('onboarding-skeleton')).toBeVisible()
  held.release()
  await expect.element(textbox(NAME)).toHaveValue('مریم احمدی')
})

test('a reopened wizard is filled with fresh documents, so that it does not save those of the last visit', async () => {
  const { nav, account, sent } = await openWizard()
  await textbox(HEADLINE).fill('عنوان تازه')
  await saveAndReach(2)
  await saveAndReach(3)
  await button('صدای مرد').click()
  await saveAndReach(4)
  await button('بازگشت').click()
  expect(nav.url).toBe('/')
  const settings = { ...Object.assign(contentSettingsOf(account), { brand_logo_url: '/new.png', unknown: [{}] }) }

  void nav.push('/onboarding')
  await expect.element(textbox(HEADLINE)).toHaveValue('عنوان تازه')
  await saveAndReach(2)
  await saveAndReach(3)
  await saveAndReach(4)
  expect(sent('/content/settings').at(-1)).toEqual({ ...settings, voice: 'male' })
})

test('going back, by the phone or by the arrow, asks before it drops what no step has saved', async () => {
  const { nav } = await openWizard()
  await textbox(BIO).fill('هنوز ذخیره نشده')
  nav.back()
  await button('ادامهٔ ویرایش').click()
  await expect.element(textbox(BIO)).toHaveValue('هنوز ذخیره نشده')
  await button('بازگشت').click()
  await button('خروج بدون ذخیره').click()
  await expect.poll(() => nav.url).toBe('/')
})

test('invalid fields are not sent, and the optional part stays open while one of them is corrected', async () => {
  const { sent } = await openWizard(1, { phone: '123' })
  await textbox(NAME).fill(' ')
  await button(SAVE).click()
  await expect.element(textbox(NAME)).toHaveAccessibleDescription('نام و نام خانوادگی را وارد کنید')
  await expect.element(textbox('شماره تماس')).toHaveAccessibleDescription(BAD_PHONE)
  await button(EXTRAS).click()
  await textbox('شماره تماس').fill('0912')
  await expect.element(textbox('شماره تماس')).not.toBeInvalid()
  await expect.element(textbox('شماره تماس')).toBeVisible()
  expect(sent('/me')).toEqual([])
})

test('saving step 2 with a wrong phone does not stay silent: it leads to the message', async () => {
  await openWizard(2, { is_published: false, city: '', phone: '02188776655' })
  await button('شیراز').click()
  await saveAndReach(1)
  await expect.element(page.getByText(BAD_PHONE)).toBeInViewport()
  await textbox('شماره تماس').fill('')
  await saveAndReach(2)
  await expect.element(textbox('شهر')).toHaveValue('شیراز')
})

test("a server's refusal is toasted, and shown on the step that owns its field", async () => {
  const { server } = await openWizard()
  server.switches.failNext('PATCH /me', { status: 422, fields: { city: 'این شهر را نداریم' } })
  await textbox(BIO).fill('معرفی تازه')
  await saveAndReach(2)
  await expect.element(textbox('شهر')).toHaveAccessibleDescription('این شهر را نداریم')
  expect(page.getByText('این شهر را نداریم').elements()).toHaveLength(2)
  await button('قم').click()
  await expect.element(textbox('شهر')).not.toBeInvalid()

  server.switches.failNext('PATCH /me', { status: 422, fields: { city: 'نه', avatar_url: 'عکس رد شد' } })
  await saveAndReach(1)
  await expect.element(page.getByText('عکس رد شد')).toBeInViewport()
  await expect.element(textbox(BIO)).toHaveValue('معرفی تازه')
})

test('a running save ignores going back; it returns tidied texts, but not over what was typed meanwhile', async () => {
  const { server, nav, container } = await openWizard()
  await container.read(agentProfileProvider.future)
  const held = server.switches.holdNext('PATCH /me')
  await textbox(NAME).fill(' مریم   نوری ')
  await button(SAVE).click()
  await textbox(BIO).fill('در میانهٔ ذخیره')
  nav.back()
  held.release()
  await isOnStep(2)
  expect((await container.read(agentProfileProvider.future))?.fullName).toBe('مریم نوری')
  await button('قبلی').click()
  await expect.element(textbox(NAME)).toHaveValue('مریم نوری')
  await expect.element(textbox(BIO)).toHaveValue('در میانهٔ ذخیره')
})

test('a finished upload is not thrown away when the optional part is folded', async () => {
  const { server, account } = await openWizard()
  const upload = server.switches.holdNext('POST /media')
  await button(EXTRAS).click()
  await pickPhoto()
  await expect.element(button(SAVE)).toBeDisabled()
  await button(EXTRAS).click()
  await expect.element(page.getByTestId('avatar-tile')).not.toBeVisible()
  upload.release()
  await shows('رسانه بارگذاری شد')

  const save = server.switches.holdNext('PATCH /me')
  await button(EXTRAS).click()
  await button(SAVE).click()
  for (const name of ['تغییر', 'انتخاب ویدیو', RECORD]) await expect.element(button(name)).toBeDisabled()
  await save.reached
  expect(account.profile.avatar_url).toMatch(/^\/media\/uploads\//)
})

test('a photo that failed to upload does not block the next step', async () => {
  const { server } = await openWizard()
  await button(EXTRAS).click()
  server.switches.dropNext('POST /media')
  await pickPhoto()
  await expect.element(page.getByTestId('media-error')).toBeVisible()
  await saveAndReach(2)
})

test('the intro recorder gets the unsaved bio, and the wizard is as it was left', async () => {
  const { nav } = await openWizard()
  await textbox(BIO).fill('هنوز ذخیره نشده')
  await button(EXTRAS).click()
  await button(RECORD).click()
  await expect.element(textbox('متن راهنمای معرفی')).toHaveValue('هنوز ذخیره نشده')
  nav.back()
  await expect.element(textbox(BIO)).toHaveValue('هنوز ذخیره نشده')
  await expect.element(button('انتخاب ویدیو')).toBeVisible()
})

test('neighbourhoods: a duplicate only empties the input, twelve close it, and a name left in it is not added', async () => {
  const neighborhoods = Array.from({ length: 11 }, (_, index) => ({ name: `محله ${index}`, description: null }))
  const { account } = await openWizard(2, { is_published: false, city: '', neighborhoods })
  await textbox(AREA).fill(' محله 3')
  await button('افزودن').click()
  await expect.element(textbox(AREA)).toHaveValue('')
  await textbox(AREA).fill('ونک')
  await userEvent.keyboard('{Enter}')
  await expect.element(textbox(AREA)).toBeDisabled()
  await expect.element(button('افزودن')).toBeDisabled()
  await button('حذف محله 0').click()
  await textbox(AREA).fill('پونک')
  await saveAndReach(3)
  expect(account.profile.neighborhoods.map(area => area.name).slice(-3)).toEqual(['محله 9', 'محله 10', 'ونک'])
})

test('the voice step and the tone step each save both settings; a failed save keeps the step and the text', async () => {
  const { server, sent } = await openWizard(5, { is_published: false })
  await button('قبلی').click()
  await expect.element(textbox(NEVER_SAY)).toHaveValue('پیش‌بینی قطعی قیمت، نام رقبا')
  await textbox(NEVER_SAY).fill('سیاست\nتخفیف')
  await button('قبلی').click()
  await button('صدای مرد').click()
  await saveAndReach(4)
  server.switches.failNext('PATCH /content/settings', { status: 429, message: 'کمی صبر کنید' })
  await button(SAVE).click()
  await shows('کمی صبر کنید')
  await expect.element(textbox(NEVER_SAY)).toHaveValue('سیاست\nتخفیف')
  const both = { voice: 'male', never_say: ['سیاست', 'تخفیف'] }
  expect(sent('/content/settings')).toMatchObject([both, both])
})

test('never-say text that is typed while its step saves is sent too', async () => {
  const { server, sent } = await openWizard(5, { is_published: false })
  await button('قبلی').click()
  const held = server.switches.holdNext('PATCH /content/settings')
  await button(SAVE).click()
  await held.reached
  await textbox(NEVER_SAY).fill('تخفیف')
  held.release()
  await isOnStep(5)
  expect(sent('/content/settings').at(-1)).toMatchObject({ never_say: ['تخفیف'] })
})

test('the preview marks the contacts; publishing needs the essentials, and can be taken back', async () => {
  const { account, container } = await openWizard(5, { is_published: false })
  await shows('https://zolvane.example/agent/maryam-ahmadi')
  expect(page.getByText('عمومی می‌شود', { exact: true }).elements()).toHaveLength(1)
  await expect.element(button(FINISH)).not.toBeInTheDocument()
  for (let step = 5; step > 2; step--) await button('قبلی').click()
  await textbox('شهر').fill('')
  for (const step of [3, 4, 5]) await saveAndReach(step)
  await shows('برای انتشار این‌ها باید پر شوند: شهر')
  await expect.element(button(PUBLISH)).toBeDisabled()

  for (let step = 5; step > 2; step--) await button('قبلی').click()
  await button('کرج').click()
  for (const step of [3, 4, 5]) await saveAndReach(step)
  expect((await container.read(onboardingProvider.future)).completeness).toBeLessThan(100)
  await button(PUBLISH).click()
  await shows('صفحهٔ عمومی شما منتشر شد')
  await shows('ذخیره شد')
  expect((await container.read(onboardingProvider.future)).completeness).toBe(100)
  await button('خارج کردن از دسترس').click()
  await shows('صفحهٔ عمومی شما از دسترس خارج شد')
  expect(account.profile.is_published).toBe(false)
})

test('going back leads through the steps, then home or to the page that opened the wizard', async () => {
  const { nav } = await openWizard(2, { is_published: false, city: '' })
  for (const beneath of ['/', '/more']) {
    await isOnStep(2)
    nav.back()
    await isOnStep(1)
    nav.back()
    expect(nav.url).toBe(beneath)
    nav.go('/more')
    void nav.push('/onboarding')
  }
})

test('the next step slides in from the right, and a drag closes the keyboard', async () => {
  await withMotion()
  const animate = vi.spyOn(Element.prototype, 'animate')
  await openWizard()
  await textbox(BIO).click()
  await swipe(textbox(HEADLINE).element(), 0, -40)
  await expect.element(textbox(BIO)).not.toHaveFocus()
  await saveAndReach(2)
  expect(animate).toHaveBeenCalledWith({ opacity: [0, 1], translate: ['12%', '0'] }, expect.anything())
})
