import { expect } from '../phone.mjs'

/** A browser from before the first that runs the app is told so, in place of an endless splash. */
export async function tellsOldBrowser({ page, server }) {
  const context = await page.context().browser().newContext({ serviceWorkers: 'block' })
  const old = await context.newPage()
  await old.addInitScript(() => {
    CSS.supports = () => false
  })
  await old.goto(server.origin)
  await expect(old.getByRole('heading')).toHaveText('مرورگر این گوشی قدیمی است')
  await context.close()
}
