import { expect, test, vi } from 'vitest'
import { modalQueueProvider } from '~/design_system/overlays/modal_queue'
import { showZDialog } from '~/design_system/overlays/z_dialog'
import { serviceWorkerHost } from '~/platform/background/service_worker_host'
import { launcher } from '~/platform/device/launcher'
import { type AppOptions, openApp } from '~/testing/open_app'
import { returnToApp } from '~/testing/return_to_app'
import type { Release } from '../../../server/seeds/app_config'
import { agentProfileProvider } from '../account/agent_profile'
import { appConfigProvider } from './app_config_api'

const BLOCKED = 'به‌روزرسانی لازم است'
const UPDATE = 'به‌روزرسانی'
const PROMPTED = 'app_config.soft_prompted_version'

async function openWith(release: Partial<Release>, options: AppOptions = {}) {
  const app = await openApp('/', { prepare: server => server.switches.announceRelease(release), ...options })
  const checked = () => expect.poll(() => app.container.read(appConfigProvider).isLoading).toBe(false)
  await checked()
  async function returnAfter(minutes: number) {
    returnToApp(minutes * 60_000)
    await checked()
  }
  return { ...app, returnAfter }
}

test('a forced update blocks sign-in too, ignores back, and says when the store did not open', async () => {
  const open = vi.spyOn(launcher, 'open').mockReturnValue(false)
  const { screen, nav } = await openWith({ minSupportedVersion: '99.0.0', message: ' ' }, { as: null })
  await expect
    .element(screen.getByRole('main'))
    .toHaveTextContent('این نسخه از زولِوان دیگر پشتیبانی نمی‌شود. برای ادامه، نسخهٔ تازه را نصب کنید.')
  // If there were nothing to go back to, the phone's back button would leave the app.
  expect(nav.canGoBack).toBe(true)
  await screen.getByRole('button', { name: UPDATE }).click()
  expect(open).toHaveBeenCalledWith('https://zolvane.example/app')
  await expect.element(screen.getByText('باز کردن فروشگاه ممکن نشد')).toBeVisible()
})

test('a failed check does not lift a forced update; only an answer does', async () => {
  const { screen, server, nav, returnAfter } = await openWith({})
  nav.go('/billing/payment')
  server.switches.announceRelease({ minSupportedVersion: '99.0.0', updateUrl: 'http://zolvane.example' })
  await returnAfter(30)
  await expect.element(screen.getByText('نسخهٔ تازه را از فروشگاه برنامه‌ها نصب کنید.')).toBeVisible()
  expect(screen.getByRole('button').elements()).toEqual([])
  nav.back()

  server.switches.dropNext('GET /app/config')
  await returnAfter(30)
  expect(server.received('GET /app/config')).toHaveLength(3)
  await expect.element(screen.getByText(BLOCKED)).toBeVisible()

  server.switches.announceRelease({ minSupportedVersion: '0.0.0' })
  await returnAfter(30)
  await expect.element(screen.getByRole('navigation')).toBeVisible()
  expect(nav.url).toBe('/billing/payment')
  nav.back()
  expect(nav.url).toBe('/billing')
})

test('without an answer the app runs, and asks again 30 minutes after the last check began', async () => {
  const { screen, server, returnAfter } = await openWith({}, { prepare: s => s.switches.failNext('GET /app/config') })
  await expect.element(screen.getByRole('navigation')).toBeVisible()
  const checks = []
  for (const minutes of [29, 1, 29]) {
    await returnAfter(minutes)
    checks.push(server.received('GET /app/config').length)
  }
  expect(checks).toEqual([1, 2, 2])
})

test('an optional update is offered once for each version, also across starts', async () => {
  const open = vi.spyOn(launcher, 'open').mockReturnValue(true)
  const app = await openWith({ latestVersion: '98.0.0' }, { preferences: { [PROMPTED]: '98.0.0' } })
  const { screen, server, preferences, container, returnAfter } = app
  const isOffered = () => container.read(modalQueueProvider).contains('app-update-soft')
  expect(isOffered()).toBe(false)

  server.switches.announceRelease({ latestVersion: '99.0.0', message: ' تقویم تازه ' })
  await returnAfter(30)
  await expect.element(screen.getByRole('dialog')).toHaveTextContent('تقویم تازه')
  expect(preferences.get(PROMPTED)).toBe('99.0.0')
  await screen.getByRole('button', { name: UPDATE }).click()
  expect(open).toHaveBeenCalledWith('https://zolvane.example/app')
  await expect.poll(isOffered).toBe(false)

  await returnAfter(30)
  expect(isOffered()).toBe(false)
})

test('an optional update that cannot be fetched says so', async () => {
  vi.spyOn(launcher, 'open').mockReturnValue(false)
  const { screen } = await openWith({ latestVersion: '99.0.0' })
  await screen.getByRole('button', { name: UPDATE }).click()
  await expect.element(screen.getByText('باز کردن فروشگاه ممکن نشد')).toBeVisible()
})

test('when the session ends, a waiting offer of an update still comes, but no dialog of the old account', async () => {
  const { screen, server, container, returnAfter } = await openWith({})
  const queue = container.read(modalQueueProvider)
  const shown: string[] = []
  for (const title of ['open', 'waiting']) {
    queue.enqueue(title, nav => {
      shown.push(title)
      return showZDialog(nav, () => <p>{title}</p>)
    })
  }
  server.switches.announceRelease({ latestVersion: '99.0.0' })
  await returnAfter(30)
  server.switches.endSessions()
  container.invalidate(agentProfileProvider)
  container.read(agentProfileProvider)
  await expect.element(screen.getByRole('dialog', { name: 'نسخهٔ تازه آمده است' })).toBeVisible()
  expect(shown).toEqual(['open'])
})

/** A release that is being fetched until the returned function is called. */
function comingRelease() {
  const worker = Object.assign(new EventTarget(), { state: 'installing' })
  vi.spyOn(serviceWorkerHost, 'registration').mockResolvedValue({ update: async () => {}, installing: worker } as never)
  // The link must be https, which the test's own origin is not.
  vi.spyOn(URL.prototype, 'origin', 'get').mockReturnValue(location.origin)
  return () => {
    worker.state = 'installed'
    worker.dispatchEvent(new Event('statechange'))
  }
}

test.each([
  ['nothing', 1],
  ['typed text', 0],
  ['unsaved work', 0],
])(
  'a release of the app’s own origin that arrives with %s at stake reloads the page %i times',
  async (stake, reloads) => {
    const reload = vi.spyOn(serviceWorkerHost, 'reload').mockReturnValue()
    const { screen, nav } = await openWith({ latestVersion: '99.0.0' })
    const arrive = comingRelease()
    await screen.getByRole('button', { name: UPDATE }).click()
    nav.go('/more')
    await screen.getByRole('textbox').fill(stake === 'typed text' ? 'کارت' : '')
    if (stake === 'unsaved work') nav.hold(nav.top.key, () => {})
    arrive()
    await expect.poll(() => reload.mock.calls.length || screen.getByText('نسخهٔ تازه دریافت شد').query()).toBeTruthy()
    expect(reload).toHaveBeenCalledTimes(reloads)
  },
)
