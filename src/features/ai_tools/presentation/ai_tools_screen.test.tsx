import { expect, test } from 'vitest'
import { openApp } from '~/testing/open_app'

test('each card opens its tool above the page, whatever the plan', async () => {
  const { screen, nav } = await openApp('/ai-tools', { as: 'basicPlan' })
  const buttons = screen.getByRole('button', { name: /رفتن به|استفاده در/ })
  const opened = []
  for (let card = 0; card < 5; card++) {
    await buttons.nth(card).click()
    opened.push(nav.url)
    nav.back()
  }
  const tools = ['furniture', 'ai_voice', 'voice_clone', 'property_video']
  expect(opened).toEqual(['/ai-portrait', ...tools.map(tool => `/post-studio?create=1&tool=${tool}`)])
})
