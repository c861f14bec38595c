import { expect, test } from 'vitest'
import { onboardingProvider } from '~/core/account/onboarding_provider'
import { apiClientProvider } from '~/core/network/api_client_provider'
import type { JsonObject } from '~/core/network/json'
import { type DemoOptions, demoContainer } from '~/testing/demo_container'
import { onboardingProfileProvider, onboardingSettingsProvider, patchProfile } from './onboarding_api'

function demoAs(as: DemoOptions['as'] & {}) {
  const demo = demoContainer({ as })
  return { ...demo, patch: (body: JsonObject) => patchProfile(demo.container.read(apiClientProvider), body) }
}

test('nothing is requested while signed out; a reply without data is an error, except for the setup steps', async () => {
  const { container, server, signIn } = demoContainer({ as: null })
  for (const provider of [onboardingProfileProvider, onboardingSettingsProvider, onboardingProvider]) {
    await expect(container.read<Promise<unknown>>(provider.future)).rejects.toThrow('unauthenticated')
  }
  expect(server.received()).toEqual([])
  server.switches.garbleNext('GET /me', {})
  server.switches.garbleNext('GET /me/onboarding', {})
  await signIn('main')
  await expect(container.read(onboardingProfileProvider.future)).rejects.toThrow(TypeError)
  expect(await container.read(onboardingProvider.future)).toEqual({ completeness: 0, steps: [] })
})

test('the server tidies the texts, and makes a free slug once', async () => {
  const { patch, accountOf } = demoAs('newcomer')
  accountOf('main').profile.slug = 'sara-mohammadi-nezhad'
  const saved = await patch({ full_name: ' سارا  محمدي‌نژاد ', phone: '۰۲۱-۸۸۷۷۶۶۵۵', email: 'A@B.ir', bio: ' ' })
  expect(saved).toMatchObject({ fullName: 'سارا محمدی‌نژاد', phone: '02188776655', email: 'a@b.ir', bio: null })
  expect(await patch({ full_name: 'سارا' })).toMatchObject({ slug: 'sara-mohammadi-nezhad-2', email: 'a@b.ir' })
})

test.each([
  [{ full_name: '', phone: '123', email: 'x' }, ['email', 'full_name', 'phone']],
  [{ headline: 'x'.repeat(121), neighborhoods: [{ name: 'x'.repeat(41) }] }, ['headline', 'neighborhoods']],
  [{ avatar_url: 'https://other.example/a.jpg', intro_video_url: '/a.mp4' }, ['avatar_url', 'intro_video_url']],
  [{ city: '', bio: '' }, ['bio', 'city']],
])('errors in the fields $1 make the server refuse the whole change to a public page', async (body, keys) => {
  const { patch, account } = demoAs('main')
  const before = structuredClone(account.profile)
  const error = await patch({ agency_name: 'تازه', ...body }).catch(error => error)
  expect(Object.keys(error.fields).sort()).toEqual(keys)
  expect(account.profile).toEqual(before)
})

test('without an active subscription a page can be withdrawn, but not published', async () => {
  const { patch } = demoAs('paused')
  expect(await patch({ is_published: false })).toMatchObject({ isPublished: false })
  await expect(patch({ is_published: true })).rejects.toHaveProperty('fields.is_published')
})
