import { expect } from '../phone.mjs'

export async function callContact({ leaveAndReturn, openTab, page, part, sees, tap, back }, day) {
  await openTab('مخاطبان')
  await page.evaluate(standInForDialler)
  await tap('تماس با علی رضایی')
  expect(await page.evaluate(() => window.dialled)).toMatch(/^tel:09\d{9}$/)
  await leaveAndReturn()
  await part('call-field-transcript').fill(day.callNote)
  await part('transaction-buy').click()
  await part('call-field-budget').fill('9500000000')
  await part('call-confirm').click()
  await part('call-save').click()
  await expect(part('call-save')).toBeHidden()

  await part('contact-card-main-contact-1').click({ position: { x: 330, y: 40 } })
  await sees(day.callNote)
  await back()
}

/** Catches phone links. Without a dialler, the browser would ask which app to open, and later taps would get lost. */
function standInForDialler() {
  window.dialled = null
  navigation.onnavigate = event => {
    if (!event.destination.url.startsWith('tel:')) return
    event.preventDefault()
    window.dialled = event.destination.url
  }
}
