import { expect, test } from 'vitest'
import { useProvider } from '~/platform/providers/react'
import { openComponent } from '~/testing/open_app'
import { subscriptionOf } from '../../../server/seeds/plan'
import { entitlementsProvider } from './entitlements'
import { SubscriptionBanner } from './subscription_banner'
import { subscriptionBannerSpec } from './subscription_banner_spec'

function Banner() {
  return <SubscriptionBanner spec={subscriptionBannerSpec(useProvider(entitlementsProvider).value)} />
}

test('the banner follows the subscription and leads to billing', async () => {
  const { screen, nav, account, container } = await openComponent(Banner, { as: 'trial' })
  const banners = screen.getByTestId(/^subscription-banner/)
  await expect.element(screen.getByTestId('subscription-banner-trial')).toHaveTextContent('۵ روز')

  subscriptionOf(account).isTrial = false
  container.invalidate(entitlementsProvider)
  await expect.element(banners).not.toBeInTheDocument()

  subscriptionOf(account).status = 'paused'
  container.invalidate(entitlementsProvider)
  await screen.getByTestId('subscription-banner-warning').getByRole('button', { name: 'از سرگیری اشتراک' }).click()
  expect(nav.url).toBe('/billing')
})
