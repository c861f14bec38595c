import { afterEach, expect, test, vi } from 'vitest'
import { deviceDescription } from '~/platform/device/device_description'
import { Emitter } from '~/platform/state/emitter'
import { demoContainer } from '~/testing/demo_container'
import { deviceRegistrarProvider } from './device_registration'
import { PushController } from './push_controller'
import { NoopPushGateway, type PushPermission } from './push_gateway'
import { PushMessage } from './push_message'
import { pushPrefsProvider } from './push_prefs'

const DAY_MS = 86_400_000
const message = (id: string, title = '') => PushMessage.fromData({ notification_id: id }, title)
const pass = (ms: number) => vi.setSystemTime(Date.now() + ms)

afterEach(() => vi.useRealTimers())

function setUp(preferences: Record<string, string> = {}) {
  vi.spyOn(deviceDescription, 'read').mockResolvedValue({ model: '', os: '', locale: '' })
  const demo = demoContainer({ preferences })
  const [messages, taps, tokens] = [new Emitter<PushMessage>(), new Emitter<PushMessage>(), new Emitter<string>()]
  const parts = {
    gateway: Object.assign(new NoopPushGateway(), {
      permission: async (): Promise<PushPermission> => 'denied',
      onMessage: messages.subscribe,
      onTokenRefresh: tokens.subscribe,
    }),
    notifier: {
      show: vi.fn(),
      onTap: taps.subscribe,
      launchMessage: vi.fn(async (): Promise<PushMessage | null> => null),
    },
    registrar: demo.container.read(deviceRegistrarProvider),
    prefs: demo.container.read(pushPrefsProvider),
    isSignedIn: () => demo.sessionStore.current !== null,
    openTarget: vi.fn<(message: PushMessage, isColdStart: boolean) => void>(),
    waitForPage: async () => true,
    showPrePrompt: vi.fn(async () => false),
    onForegroundMessage: vi.fn(),
  }
  const opened = () => parts.openTarget.mock.calls.map(([{ notificationId }]) => notificationId)
  const debug = vi.spyOn(console, 'debug').mockImplementation(() => {})
  return { ...demo, ...parts, messages, taps, tokens, opened, debug, controller: new PushController(parts) }
}

test('a message that is tapped again within three seconds opens once; a tap while signed out is dropped', async () => {
  const { controller, taps, opened, prefs, sessionStore } = setUp()
  await Promise.all([controller.start(), controller.start()])
  for (const [afterMs, id] of [
    [0, 'a'],
    [2999, 'a'],
    [1, 'a'],
    [0, 'b'],
    [0, ''],
    [0, ''],
  ] as const) {
    pass(afterMs)
    taps.emit(message(id))
  }
  await sessionStore.clear()
  taps.emit(message('c'))
  expect(opened()).toEqual(['a', 'a', 'b', '', ''])
  expect(prefs.lastOpenedNotificationId).toBe('b')
})

test.each([
  ['the service', 'new', ['new']],
  ['the service', 'last', []],
  ['the app', 'last', ['last']],
])('a start from a notification of %s with the id "%s" opens %j', async (source, id, expected) => {
  const { controller, gateway, notifier, opened } = setUp({ 'push.last_opened_notification': 'last' })
  if (source === 'the app') {
    vi.spyOn(gateway, 'getInitialMessage').mockRejectedValue(new Error('unreadable'))
    notifier.launchMessage.mockResolvedValue(message(id))
  } else vi.spyOn(gateway, 'getInitialMessage').mockResolvedValue(message(id))
  await controller.start()
  expect(opened()).toEqual(expected)
})

test('a message without texts only refreshes the count; one that comes while signed out is only shown', async () => {
  const { controller, messages, notifier, onForegroundMessage, sessionStore } = setUp()
  await controller.start()
  messages.emit(message('a'))
  await sessionStore.clear()
  messages.emit(message('b', 'title'))
  expect(onForegroundMessage).toHaveBeenCalledOnce()
  expect(notifier.show.mock.calls).toEqual([[message('b', 'title')]])
})

test('a token that takes over 20 s ends the sync; a new token is registered at once', async () => {
  const { controller, gateway, debug, tokens, prefs } = setUp()
  await controller.start()
  vi.useFakeTimers()
  vi.spyOn(gateway, 'getToken').mockReturnValue(new Promise(() => {}))
  await Promise.all([controller.syncToken(), vi.advanceTimersByTimeAsync(20_000)])
  expect(debug).toHaveBeenCalledWith(expect.stringContaining('push: دریافت توکن ممکن نشد ('))
  vi.useRealTimers()

  tokens.emit('new')
  await expect.poll(() => prefs.registeredToken).toBe('new')
})

test('the pre-prompt comes twice, three days apart, and not while the clock is set back', async () => {
  const { controller, showPrePrompt } = setUp()
  const showings = []
  for (const afterMs of [0, -4 * DAY_MS, 7 * DAY_MS - 1, 1, 30 * DAY_MS]) {
    pass(afterMs)
    await Promise.all([controller.onResumed(), controller.onResumed()])
    showings.push(showPrePrompt.mock.calls.length)
  }
  expect(showings).toEqual([1, 1, 1, 2, 2])
})

test('a build without push settings asks for nothing', async () => {
  const { controller, gateway, showPrePrompt } = setUp()
  gateway.permission = new NoopPushGateway().permission
  await controller.maybePrompt()
  expect(showPrePrompt).not.toHaveBeenCalled()
})

test("refusing the system's question ends the pre-prompts, until the permission is given", async () => {
  const { controller, gateway, showPrePrompt, preferences } = setUp()
  showPrePrompt.mockResolvedValue(true)
  await controller.maybePrompt()
  pass(4 * DAY_MS)
  await controller.maybePrompt()
  expect(showPrePrompt).toHaveBeenCalledOnce()
  expect(preferences.get('push.prompt_system_denied')).toBe('true')

  vi.spyOn(gateway, 'permission').mockResolvedValue('granted')
  await controller.maybePrompt()
  expect(preferences.get('push.prompt_system_denied')).toBeNull()
})
