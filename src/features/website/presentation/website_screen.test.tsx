import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { agentProfileProvider } from '~/core/account/agent_profile'
import { clipboard } from '~/platform/device/clipboard'
import { launcher } from '~/platform/device/launcher'
import { button, shows, showsPart, tap, textbox } from '~/testing/locators'
import { openApp } from '~/testing/open_app'

const ADDRESS = 'https://zolvane.example/agent/maryam-ahmadi'
const toggle = page.getByRole('switch', { name: 'نمایش صفحهٔ عمومی' })

test('the address is copied and opened, and the switch changes nothing but the publishing', async () => {
  const copy = vi.spyOn(clipboard, 'writeText').mockResolvedValue()
  const open = vi.spyOn(launcher, 'open').mockReturnValue(true)
  const { account, container, server } = await openApp('/website')
  await expect.element(toggle).toBeChecked()
  await tap('کپی لینک')
  await tap('باز کردن')
  expect([copy.mock.calls, open.mock.calls]).toEqual([[[ADDRESS]], [[ADDRESS]]])

  server.switches.failNext('PATCH /me', { status: 422, message: 'ذخیره نشد' })
  await toggle.click()
  await shows('ذخیره نشد')
  await expect.element(toggle).toBeChecked()

  await container.refresh(agentProfileProvider)
  const editedElsewhere = { ...Object.assign(account.profile, { headline: 'عنوان تازه' }) }
  await toggle.click()
  await shows('عنوان تازه')
  expect(account.profile).toEqual({ ...editedElsewhere, is_published: false })
  await expect.poll(() => container.read(agentProfileProvider).value?.isPublished).toBe(false)
})

test('an empty field that publishing needs blocks the switch until the wizard has saved it', async () => {
  await openApp('/website', {
    prepare: (_, { profile }) => Object.assign(profile, { is_published: false, headline: null }),
  })
  await shows('برای انتشار این‌ها باید پر شوند: عنوان یک‌خطی')
  await expect.element(toggle).toBeDisabled()
  await tap('تکمیل پروفایل')
  await textbox('عنوان یک‌خطی').fill('مشاور پونک')
  await tap('ذخیره و ادامه')
  await shows('ذخیره شد')
  await button('بازگشت').last().click()
  await toggle.click()
  await shows('صفحهٔ عمومی شما منتشر شد')
})

test('without a subscription the page can be withdrawn, but not published', async () => {
  await openApp('/website', { as: 'paused' })
  await expect.element(button('مشاهده و ارتقای پلن')).toBeVisible()
  await toggle.click()
  await showsPart('صفحهٔ شما منتشر نشده')
  await expect.element(toggle).toBeDisabled()
})
