import { expect, test } from 'vitest'
import { openApp } from '~/testing/open_app'

test('after a failed load and a retry, the lock of the plan stands above the text on the coming service', async () => {
  const { screen, nav } = await openApp('/ads', {
    as: 'basicPlan',
    prepare: server => server.switches.failNext('GET /me/entitlements'),
  })
  await screen.getByRole('button', { name: 'تلاش دوباره' }).click()
  await expect.element(screen.getByText(/^«تبلیغات» از پلن.*\s+پس از فعال/)).toBeVisible()
  nav.back()
  expect(nav.url).toBe('/more')
})
