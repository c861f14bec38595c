import { expect, test } from 'vitest'
import { openApp } from '~/testing/open_app'

test('after a retry, the plan’s lock stands above the notice', async () => {
  const { screen, nav } = await openApp('/ads', {
    as: 'basicPlan',
    prepare: server => server.switches.failNext('GET /me/entitlements'),
  })
  await screen.getByRole('button', { name: 'تلاش دوباره' }).click()
  await expect.element(screen.getByText(/^«تبلیغات» از پلن.*\s+پس از فعال/)).toBeVisible()
  nav.back()
  expect(nav.url).toBe('/more')
})
