import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { openComponent } from '~/testing/open_app'
import { ZColorField } from './z_color_field'

test('a colour is picked from the row or typed; a typed one joins the row in upper case', async () => {
  await openComponent(function Field() {
    const [color, setColor] = useState('#facc15')
    return <ZColorField label="رنگ" value={color} onChanged={setColor} />
  })
  const picked = page.getByRole('button', { pressed: true })
  await expect.element(picked).toHaveAccessibleName('رنگ #FACC15')
  await expect.element(picked).toBeInViewport({ ratio: 0.9 })
  await page.getByRole('button', { name: 'رنگ #000000' }).click()
  await page.getByRole('button', { name: 'رنگ: رنگ دلخواه' }).click()
  const code = page.getByLabelText('کد رنگ')
  const choose = page.getByRole('button', { name: 'انتخاب این رنگ' })
  await expect.element(code).toHaveValue('#000000')
  await code.fill('#12ab')
  await expect.element(page.getByText('کد رنگ معتبر نیست.')).toBeVisible()
  await expect.element(choose).toBeDisabled()
  await code.fill('#12ab9f')
  await choose.click()
  await expect.element(picked).toHaveAccessibleName('رنگ #12AB9F')
  await expect.element(picked).toBeInViewport({ ratio: 0.9 })
})
