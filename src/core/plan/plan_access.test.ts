import { afterEach, expect, test, vi } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { Entitlements, entitlementsProvider } from './entitlements'
import {
  featureAllowed,
  featureLockMessage,
  subscriptionNotice,
  subscriptionShortNotice,
  writeLockMessage,
} from './plan_access'
import { subscriptionBannerSpec } from './subscription_banner_spec'

const read = Entitlements.fromJson
const starting = (words: string | null) => (words === null ? null : expect.stringMatching(`^${words}`))

afterEach(() => void vi.useRealTimers())

test.each([
  ['no entitlements', null, null],
  ['no entry', read({}), null],
  ['allowed', read({ features: { tour_3d: { allowed: true, reason: 'X' } } }), null],
  ['locked with a reason', read({ features: { tour_3d: { allowed: false, reason: 'X' } } }), 'X'],
  ['locked without a reason', read({ features: { tour_3d: { allowed: false } } }), 'این امکان در پلن شما نیست.'],
])('the lock of a feature: %s', (_, entitlements, message) => {
  expect(featureLockMessage(entitlements, 'tour3d')).toBe(message)
  expect(featureAllowed(entitlements, 'tour3d')).toBe(message === null)
})

test('a feature that does not say whether it is allowed makes the reply unreadable', () => {
  expect(() => read({ features: { crm: { title: 'X' } } })).toThrow(TypeError)
})

test.each([
  [null, null, null],
  [{ active: true, status: 'paused' }, null, 'اشتراک شما موقتاً متوقف است. تا'],
  [{ active: false, status: 'paused' }, 'اشتراک شما موقتاً متوقف است، پس', 'اشتراک شما موقتاً متوقف است. تا'],
  [{ active: true, status: 'past_due' }, null, 'پرداخت این دوره'],
  [{ active: false, status: 'canceled' }, 'برای انجام این کار', 'اشتراک فعالی ندارید'],
  [{ status: 'expired' }, 'برای انجام این کار', null],
  [{ trial: true, status: 'canceled' }, 'برای انجام این کار', '۷ روز از .* شما مانده است'],
])('only `active` locks writing, and a trial comes first in the notice: %j', (reply, lock, notice) => {
  const entitlements = reply && read(reply)
  expect(writeLockMessage(entitlements)).toEqual(starting(lock))
  expect(subscriptionNotice(entitlements)).toEqual(starting(notice))
})

test.each([
  ['plan 7', '۷'],
  ['2026-03-12T00:00:00Z', '۲'],
  ['2026-03-11T12:00:00Z', '۱'],
  ['2026-03-20T12:00:00Z', '۷'],
  ['2026-03-09T12:00:00Z', '۱'],
])('a trial that ends at %s has %s days left', (end, days) => {
  vi.useFakeTimers({ now: new Date('2026-03-10T12:00:00Z') })
  expect(subscriptionShortNotice(read({ trial: true, trial_ends_at: end }))).toBe(
    `${days} روز از دوره‌ی آزمایشی رایگان مانده است`,
  )
})

test.each([
  ['main', true, true, undefined],
  ['basicPlan', true, false, undefined],
  ['newcomer', true, true, 'تهیه‌ی پلن'],
  ['trial', true, true, 'تهیه‌ی پلن'],
  ['pastDue', true, true, 'مشاهده‌ی پلن‌ها'],
  ['paused', false, true, 'از سرگیری اشتراک'],
  ['canceled', false, true, 'مشاهده‌ی پلن‌ها'],
] as const)('the account %s: saves %s, has the feed %s, banner %s', async (as, canSave, hasFeed, action) => {
  const { container, sessionStore } = demoContainer({ as })
  const entitlements = await container.read(entitlementsProvider.future)
  expect(writeLockMessage(entitlements) === null).toBe(canSave)
  expect(featureAllowed(entitlements, 'filingAccess')).toBe(hasFeed)
  expect(subscriptionBannerSpec(entitlements)?.actionLabel).toBe(action)

  await sessionStore.clear()
  expect(container.read(entitlementsProvider).value).toBeNull()
})

test('nothing is locked before the plan is known: the agent may have paid while the app was closed', async () => {
  const { container, sessionStore, signIn } = demoContainer({ as: 'paused' })
  expect(writeLockMessage(await container.read(entitlementsProvider.future))).not.toBeNull()
  await sessionStore.clear()
  await signIn('paused')
  const { isLoading, value } = container.read(entitlementsProvider)
  expect([isLoading, writeLockMessage(value)]).toEqual([true, null])
})
