import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { AppEnv, appEnvProvider } from '~/core/config/app_env'
import { launcher } from '~/platform/device/launcher'
import { lifecycle } from '~/platform/device/lifecycle'
import { overrideValue } from '~/platform/providers/container'
import { button, shows, tap } from '~/testing/locators'
import { openApp } from '~/testing/open_app'
import { socialAccountsOf } from '../../../../server/seeds/social_accounts'

const WEB_PANEL = 'باز کردن پنل وب'

test('a channel that was connected in the web panel is shown when the agent returns', async () => {
  const open = vi.spyOn(launcher, 'open').mockReturnValue(true)
  const { account } = await openApp('/social-accounts', {
    prepare: (server, account) => {
      socialAccountsOf(account).length = 0
      server.switches.failNext('GET /social/accounts', { status: 503 })
    },
  })
  await tap('تلاش دوباره')
  await shows('هنوز کانالی وصل نکرده‌اید')
  await tap(WEB_PANEL)
  expect(open).toHaveBeenCalledWith('https://panel.example/social-accounts')
  lifecycle.report('hidden')
  socialAccountsOf(account).push({ platform: 'bale', status: 'connected' }, { platform: 'other', status: 'odd' })
  lifecycle.report('resumed')
  await expect.element(page.getByRole('main').getByRole('list')).toHaveTextContent('بلهمتصلکانال دیگردر دسترس نیست')
})

test('the web panel is not offered if its address is this app', async () => {
  const env = new AppEnv({ apiBaseUrl: `${origin}/v1`, publicSiteUrl: origin, panelUrl: origin })
  await openApp('/social-accounts', {
    overrides: [overrideValue(appEnvProvider, env)],
    prepare: (_, account) => void socialAccountsOf(account).push({ platform: 'rubika', status: 'expired' }),
  })
  await shows('نیاز به اتصال دوباره')
  expect(button(WEB_PANEL).elements()).toEqual([])
})
