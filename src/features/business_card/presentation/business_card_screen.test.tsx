import jsQR from 'jsqr'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { share } from '~/platform/device/share'
import { shows, showsPart, tap } from '~/testing/locators'
import { openApp } from '~/testing/open_app'

async function scan(file: Blob) {
  const picture = await createImageBitmap(file)
  const { width, height } = picture
  const canvas = new OffscreenCanvas(width, height).getContext('2d') as OffscreenCanvasRenderingContext2D
  canvas.drawImage(picture, 0, 0)
  return jsQR(canvas.getImageData(0, 0, width, height).data, width, height)?.data
}

test('the card is shown although its QR code fails, and the saved code leads to the public page', async () => {
  const save = vi.spyOn(share, 'save').mockReturnValue()
  const { server } = await openApp('/business-card', {
    prepare: server => server.switches.failNext('GET /me/business-card/qr', { status: 503 }),
  })
  await shows('کیوآر دریافت نشد')
  await expect.element(page.getByTestId('card-face')).toHaveTextContent(/مریم احمدی.*املاک سپیدار.*۰۹۱۲ ۱۲۳ ۴۵۶۷/)
  await tap('تلاش دوباره')
  await tap('ذخیرهٔ کیوآر')
  const address = await scan(save.mock.lastCall?.[0] as File)
  expect(await (await server.fetch(new Request(address as string))).text()).toContain('<h1>مریم احمدی</h1>')
})

test('without a public address, no QR code is requested', async () => {
  const { server } = await openApp('/business-card', {
    prepare: (_, { profile }) => Object.assign(profile, { slug: null }),
  })
  await showsPart('پس از ذخیرهٔ نام')
  expect(server.received('GET /me/business-card/qr')).toEqual([])
})
