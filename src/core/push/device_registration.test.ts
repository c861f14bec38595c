import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { deviceDescription } from '~/platform/device/device_description'
import { futureProvider, override } from '~/platform/providers/container'
import { demoContainer } from '~/testing/demo_container'
import { devicesOf } from '../../../server/routes/push'
import { packageInfoProvider } from '../app_config/package_info'
import { logout } from '../session/logout'
import { deviceRegistrarProvider } from './device_registration'

const DAY_MS = 86_400_000

beforeEach(() => {
  vi.spyOn(deviceDescription, 'read').mockResolvedValue({ model: 'SM-A145', os: '', locale: 'fa-IR' })
  vi.spyOn(console, 'debug').mockImplementation(() => {})
})
afterEach(() => vi.useRealTimers())

function setUp(preferences: Record<string, string> = {}) {
  const app = futureProvider(() => ({ version: '1.2.0', buildNumber: '7' }))
  const demo = demoContainer({ preferences, overrides: [override(packageInfoProvider, app)] })
  return { ...demo, registrar: demo.container.read(deviceRegistrarProvider) }
}

test('a registration has no empty texts; a failed one keeps the last record; a sign-out removes the device', async () => {
  const { registrar, server, preferences, container } = setUp()
  expect(await registrar.registerIfNeeded('t')).toBe('registered')
  expect(JSON.stringify(server.received('POST /me/devices')[0]?.body)).toBe(
    '{"platform":"android","push_token":"t","app_version":"1.2.0","build_number":7,"device_model":"SM-A145","locale":"fa-IR"}',
  )
  expect(await registrar.register('t')).toBe('registered')

  const record = new Map(preferences.values)
  server.switches.failNext('POST /me/devices')
  expect(await registrar.registerIfNeeded('other')).toBe('failed')
  expect(preferences.values).toEqual(record)

  expect(devicesOf(server.demo).size).toBe(1)
  await logout(container)
  expect(devicesOf(server.demo).size).toBe(0)
})

test.each([
  ['t|1.2.0|7', DAY_MS - 1, 'skipped'],
  ['t|1.2.0|7', DAY_MS, 'registered'],
  ['t|1.2.0|7', -1, 'registered'],
  ['t|1.2.0|6', 0, 'registered'],
  ['old|1.2.0|7', 0, 'registered'],
])('after the registration %s of %d ms ago, the next one is %s', async (fingerprint, ageMs, result) => {
  vi.setSystemTime(Date.now())
  const { registrar, server } = setUp({
    'push.registered_fingerprint': fingerprint,
    'push.registered_at': String(Date.now() - ageMs),
  })
  expect(await registrar.registerIfNeeded('t')).toBe(result)
  expect(server.received('POST /me/devices')).toHaveLength(result === 'skipped' ? 0 : 1)
})

test('a registration that ends after sign-out is not stored, so the next account gets the phone', async () => {
  const { registrar, server, sessionStore, signIn, accountOf } = setUp()
  const call = server.switches.holdNext('POST /me/devices')
  const late = registrar.registerIfNeeded('t')
  await call.reached
  await sessionStore.clear()
  await registrar.forget()
  call.release()
  await late

  await signIn('trial')
  expect(await registrar.registerIfNeeded('t')).toBe('registered')
  expect(devicesOf(server.demo).get('t')).toBe(accountOf('trial'))
})
