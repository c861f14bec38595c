import { expect } from 'vitest'
import { page } from 'vitest/browser'
import { toPersianDigits } from '~/core/utils/number'
import { button } from '~/testing/locators'
import { pickNext } from '~/testing/pick_file'

export const NAME = 'نام و نام خانوادگی'
export const HEADLINE = 'عنوان یک‌خطی'
export const BIO = 'بیوی کوتاه'
export const EXTRAS = 'اطلاعات تکمیلی (اختیاری)'
export const AREA = 'نام محله را بنویسید'
export const NEVER_SAY = 'فهرست «هرگز نگو»'
export const SAVE = 'ذخیره و ادامه'
export const PUBLISH = 'انتشار صفحهٔ عمومی'
export const FINISH = 'پایان و رفتن به داشبورد'
export const RECORD = 'ضبط معرفی با متن راهنما'

export const isOnStep = (number: number) =>
  expect.element(page.getByRole('heading', { name: `گام ${toPersianDigits(number)} از ۵` })).toBeVisible()

export async function saveAndReach(step: number) {
  await button(SAVE).click()
  await isOnStep(step)
}

export async function pickPhoto() {
  const canvas = new OffscreenCanvas(8, 8)
  canvas.getContext('2d')?.fillRect(0, 0, 8, 8)
  void pickNext(new File([await canvas.convertToBlob()], 'me.png'))
  await button('انتخاب عکس').click()
  await page.getByRole('dialog').getByText('گالری').click()
}
