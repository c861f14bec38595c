import { expect, test } from 'vitest'
import { futureProvider, override } from '~/platform/providers/container'
import { demoContainer } from '~/testing/demo_container'
import { AppConfigStatus, appConfigProvider } from './app_config_api'
import { packageInfoProvider } from './package_info'
import { decideUpdate } from './update_decision'
import { updateUriOf } from './update_launcher'

test.each([
  [{ force_update: true, latest_version: '2' }, '2', 'force'],
  [{ latest_version: '2', min_supported_version: '2' }, null, 'none'],
  [{ update_available: true, latest_version: '2' }, '1', 'soft'],
  [{ update_available: true, latest_version: '2' }, '2', 'none'],
  [{ update_available: true }, '', 'soft'],
])('the reply %j, if version %j was offered before, leads to the update "%s"', (reply, promptedVersion, kind) => {
  expect(decideUpdate(AppConfigStatus.fromJson(reply), { promptedVersion }).kind).toBe(kind)
})

test.each([
  [' https://zolvane.example/app ', 'https://zolvane.example/app'],
  ['bazaar://details?id=app.zolvane', 'bazaar://details?id=app.zolvane'],
  ['http://zolvane.example/app', undefined],
  ['javascript:alert(1)', undefined],
  ['/app', undefined],
])('the update link "%s" opens %s', (url, opened) => {
  expect(updateUriOf(url)?.href).toBe(opened)
})

test('the update check sends no token, and sends a build that is no number as 0', async () => {
  const info = futureProvider(() => ({ version: '1.4.0', buildNumber: 'beta' }))
  const { container, server } = demoContainer({ overrides: [override(packageInfoProvider, info)] })
  await container.read(appConfigProvider.future)
  const [call] = server.received('GET /app/config')
  expect(call?.query).toEqual({ platform: 'android', version: '1.4.0', build: '0' })
  expect(call?.headers).not.toHaveProperty('authorization')
})
