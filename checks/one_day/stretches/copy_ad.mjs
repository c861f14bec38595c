import { expect } from '../phone.mjs'

export async function copyAd({ answerTo, openTab, page, part, pick, role, sees, tap }, day) {
  await openTab('فایلینگ')
  await tap('افزودن به فایل‌هایم')
  await sees('اطلاعات فایلینگ وارد شد؛ پیش از ثبت آن را بررسی کنید.')
  await part('field-title').fill(day.listing)
  for (let step = 1; step < 4; step++) await tap('بعدی')
  for (const photo of ['living-1.jpg', 'kitchen-2.jpg']) {
    await answerTo('POST /media', () => pick(role('button', 'انتخاب از گالری'), photo))
  }
  await sees('فایل آماده ثبت است.')
  const listing = await answerTo('POST /listings', () => tap('ثبت فایل'))
  await expect(page).toHaveURL('/listings')
  await sees(day.listing)

  expect(listing.filing_ad_id).toBeTruthy()
  const photo = await page.request.get(listing.media.at(-1).url)
  expect(photo.headers()['content-type']).toBe('image/jpeg')
}
