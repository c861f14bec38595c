import { expect, test } from 'vitest'
import { agentProfileProvider } from '~/core/account/agent_profile'
import { LINKABLE_PATHS } from '~/core/routing/route_from_href'
import { BARE, BLANK } from '~/testing/blank_routes'
import { openApp } from '~/testing/open_app'
import { routes } from './routes'

test('links may lead to every page but sign-in, the terms and the recorder', () => {
  const others = routes.map(route => route.path).filter(path => !LINKABLE_PATHS.includes(path))
  expect(others).toEqual(['/login', '/terms', '/personal-intro', '/gallery', BLANK, BARE])
  expect(routes).toHaveLength(LINKABLE_PATHS.length + others.length)
})

test('with a stored session, the app waits on the terms page, then opens the page that was asked for', async () => {
  let release = () => {}
  const { nav } = await openApp('/billing/payment?kind=plan', {
    waitForTerms: false,
    prepare: server => {
      release = server.switches.holdNext('/me/terms').release
    },
  })
  expect(nav.url).toBe('/terms?from=%2Fbilling%2Fpayment%3Fkind%3Dplan')
  release()
  await expect
    .poll(() => nav.state.tabs.more.map(entry => entry.url))
    .toEqual(['/billing', '/billing/payment?kind=plan'])
})

test("an ended session takes the account's pages and sheets away, and says why", async () => {
  const { nav, screen, server, container } = await openApp()
  sessionStorage.setItem('navigation.extra:/listings/new', 'a private draft')
  const answer = nav.present('sheet', () => <p>a private note</p>)
  await expect.element(screen.getByText('a private note')).toBeVisible()
  server.switches.endSessions()
  container.invalidate(agentProfileProvider)
  container.read(agentProfileProvider)
  expect(await answer).toBeUndefined()
  expect(nav.url).toBe('/login')
  await expect.element(screen.getByText('a private note')).not.toBeInTheDocument()
  await expect.element(screen.getByRole('navigation')).not.toBeInTheDocument()
  await expect.element(screen.getByText('نشست شما تمام شده است')).toBeVisible()
  expect(sessionStorage).toHaveLength(0)
})
