import { expect, test } from 'vitest'
import { unreadNotificationCountProvider } from '~/core/notifications/unread_count_controller'
import { type DemoOptions, demoContainer } from '~/testing/demo_container'
import { notificationsOf } from '../../../../server/seeds/notifications'
import { type NotificationsState, notificationsControllerProvider } from './notifications_controller'

async function setUp(options?: DemoOptions) {
  const demo = demoContainer(options)
  const { container } = demo
  container.listen(notificationsControllerProvider, () => {})
  await container.read(notificationsControllerProvider.future)
  await container.read(unreadNotificationCountProvider.future)
  const list = () => container.read(notificationsControllerProvider).value as NotificationsState
  return {
    ...demo,
    list,
    controller: container.read(notificationsControllerProvider.notifier),
    unreadIds: () => list().items.flatMap(({ id, read }) => (read ? [] : id)),
    count: () => container.read(unreadNotificationCountProvider).value,
  }
}

test('a next page keeps new read marks and leaves out known ids; an empty one ends the paging', async () => {
  const { controller, server, list, unreadIds } = await setUp()
  server.switches.notify({ title: 'moves every other one down' })
  const call = server.switches.holdNext('GET /notifications')
  const loading = Promise.all([controller.loadMore(), controller.loadMore()])
  await controller.markRead('main-1')
  call.release()
  await loading
  expect(server.received('GET /notifications').map(({ query }) => query.page)).toEqual(['1', '2'])
  expect(list().items).toHaveLength(39)
  expect(unreadIds()).toEqual(['main-2', 'main-3', 'main-4'])

  server.switches.garbleNext('GET /notifications', { data: [], total: 500 })
  await controller.loadMore()
  expect(list().hasMore).toBe(false)
})

test('a renewed list keeps a mark set meanwhile; if the agent has scrolled on by then, no row changes', async () => {
  const { controller, server, list, unreadIds } = await setUp()
  server.switches.notify({ id: 'new' })
  async function renew(isWanted: boolean) {
    const answer = server.switches.holdNext('GET /notifications')
    const renewing = controller.renew(() => isWanted)
    await answer.reached
    if (isWanted) await controller.markRead('main-1')
    answer.release()
    return renewing
  }
  const { items } = list()
  expect([await renew(false), list().items]).toEqual([false, items])
  expect([await renew(true), unreadIds()]).toEqual([true, ['new', 'main-2', 'main-3', 'main-4']])
})

test("a late page and a late count never reach the next account's list and badge", async () => {
  const { controller, container, server, sessionStore, signIn, list, count } = await setUp()
  const calls = ['GET /notifications', 'GET /notifications/unread-count'].map(call => server.switches.holdNext(call))
  const late = [controller.loadMore(), container.read(unreadNotificationCountProvider.notifier).refresh()]
  await Promise.all(calls.map(call => call.reached))
  await sessionStore.clear()
  await signIn('newcomer')
  await container.read(notificationsControllerProvider.future)
  await container.read(unreadNotificationCountProvider.future)
  for (const call of calls) call.release()
  await Promise.all(late)
  expect([list().items, count()]).toEqual([[], 0])
})

test('read marks show at once; a refused one takes back only its own ids, and the count is fetched again', async () => {
  const { controller, server, unreadIds, count } = await setUp()
  server.switches.failNext('POST /notifications/main-1/read', { status: 409 })
  const marks = Promise.allSettled(['main-1', 'main-2', 'main-9', 'unknown'].map(id => controller.markRead(id)))
  expect([unreadIds(), count()]).toEqual([['main-3', 'main-4'], 2])
  expect((await marks).map(({ status }) => status)).toEqual(['rejected', 'fulfilled', 'fulfilled', 'fulfilled'])
  expect(server.received('POST /notifications/*/read')).toHaveLength(2)
  expect([unreadIds(), count()]).toEqual([['main-1', 'main-3', 'main-4'], 3])

  server.switches.failNext('POST /notifications/read-all', { status: 409 })
  const all = controller.markAllRead()
  expect([unreadIds(), count()]).toEqual([[], 0])
  await expect(all).rejects.toThrow()
  expect([unreadIds(), count()]).toEqual([['main-1', 'main-3', 'main-4'], 3])
})

test('an id cannot lead the read mark to another path', async () => {
  const id = '../read-all?'
  const { controller, account } = await setUp({ prepare: server => server.switches.notify({ id }) })
  await controller.markRead(id)
  expect(notificationsOf(account).slice(0, 2)).toMatchObject([{ id, read: true }, { read: false }])
})

test('a missing kind is read as system, a strange one as unknown; a numeric id or a missing date is an error', async () => {
  const { container, server } = await setUp()
  const load = (...data: object[]) => {
    server.switches.garbleNext('GET /notifications', { data })
    return container.refresh(notificationsControllerProvider)
  }
  expect(await load({ id: 'a', created_at: '' }, { id: 'b', created_at: '', kind: 'promo' })).toMatchObject({
    items: [{ kind: 'system', read: false }, { kind: 'unknown' }],
    hasMore: false,
  })
  await expect(load({ id: 1, created_at: '' })).rejects.toThrow(TypeError)
  await expect(load({ id: 'a' })).rejects.toThrow(TypeError)
})
