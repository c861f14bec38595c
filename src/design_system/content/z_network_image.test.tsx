import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ZNetworkImage } from './z_network_image'

const PICTURE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="4" height="3"/>'
const BROKEN = 'data:image/png,nothing'
const broken = page.getByRole('img', { name: 'نمایش تصویر ممکن نشد' })

function countFailures() {
  const failures = { count: 0 }
  const count = () => failures.count++
  document.addEventListener('error', count, true)
  onTestFinished(() => document.removeEventListener('error', count, true))
  return failures
}

test('a broken picture loads again when `attempt` changes, and is replaced when `url` changes', async () => {
  const failures = countFailures()
  const picture = (url: string, attempt: number) => <ZNetworkImage {...{ url, attempt }} label="نما" className="h-20" />
  const { rerender } = await render(picture(BROKEN, 0))
  await expect.element(broken).toBeVisible()
  await rerender(picture(BROKEN, 1))
  await expect.poll(() => failures.count).toBe(2)
  await rerender(picture(PICTURE, 1))
  await expect.element(page.getByAltText('نما')).toHaveStyle({ opacity: '1', height: '80px' })
  expect(broken.query()).toBeNull()
})

test('a broken picture with `retries` loads once more by itself, and then once for each tap', async () => {
  const failures = countFailures()
  await render(<ZNetworkImage url={BROKEN} label="نما" retries className="h-20" />)
  const retry = page.getByRole('button', { name: 'نما؛ تلاش دوباره' })
  await expect.element(retry).toBeVisible()
  expect(failures.count).toBe(2)
  await retry.click()
  await expect.poll(() => failures.count).toBe(3)
})
