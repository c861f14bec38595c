import { expect } from '../phone.mjs'

export async function makeTour({ openFromMore, page, part, role, sees, tap }, day) {
  await openFromMore('تور مجازی ملک')
  await part('tour-listing-picker').click()
  await role('textbox', 'جست‌وجوی عنوان، کد یا شهر').fill(day.listing)
  await part(/^tour-listing-(?!picker)/)
    .filter({ hasText: day.listing })
    .click()
  await tap('ساخت نخستین تور')
  await tap('افزودن عکس ۱ به تور')
  await tap('افزودن عکس ۲ به تور')
  for (const scene of ['s1', 's2']) {
    await part(`space-${scene}`).click()
    await role('dialog').getByRole('button', { name: 'پذیرایی', exact: true }).click()
  }
  await tap('ذخیره تور')
  await sees('۱ تور')

  const [publicPage] = await Promise.all([page.waitForEvent('popup'), part(/^tour-open-/).click()])
  await expect(publicPage.locator('body')).toContainText(day.listing)
  await publicPage.close()
}
