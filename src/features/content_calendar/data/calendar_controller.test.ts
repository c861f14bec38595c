import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { blankPost, postsOf } from '../../../../server/seeds/posts'
import { calendarProvider, postStatusChangesProvider } from './calendar_controller'

const MORDAD = calendarProvider({ year: 1403, month: 5, day: 1 })
const SHAHRIVAR = calendarProvider({ year: 1403, month: 6, day: 1 })
const LAST_OF_MORDAD_MS = Date.parse('2024-08-21T10:00')

async function start(count = 1) {
  const demo = demoContainer({
    prepare(server, account) {
      const drafts = Array.from({ length: count }, (_, id) => blankPost(`p${id}`, LAST_OF_MORDAD_MS))
      postsOf(account).splice(0, Infinity, ...drafts.map(post => ({ ...post, title: 'پونک', channels: ['bale'] })))
      server.switches.setClock('2024-08-01T00:00:00Z')
    },
  })
  const { container } = demo
  const [post] = await container.read(MORDAD.future)
  if (!post) throw new Error('The month is empty')
  const statusIn = (month: typeof MORDAD) => container.read(month).value?.[0]?.status
  return { ...demo, post, statusIn, changes: container.read(postStatusChangesProvider.notifier) }
}

test('a month reads its six weeks page after page', async () => {
  const { container, server } = await start(250)
  expect(container.read(MORDAD).value).toHaveLength(250)
  expect(server.received('GET /content/posts').at(-1)?.query).toEqual({
    from: '2024-07-19T20:30:00.000Z',
    to: '2024-08-30T20:30:00.000Z',
    page: '3',
    page_size: '100',
  })
})

test('a status change is sent once, and reaches the next month, whose grid holds the same day', async () => {
  const { container, server, post, changes, statusIn } = await start()
  await container.read(SHAHRIVAR.future)
  const both = [changes.changeStatus(post, 'skipped'), changes.changeStatus(post, 'skipped')]
  expect(statusIn(MORDAD)).toBe('skipped')
  expect(await Promise.all(both)).toEqual([true, false])
  expect(server.received('PATCH /content/posts/*')).toHaveLength(1)
  expect([statusIn(SHAHRIVAR), changes.state]).toEqual(['skipped', []])
})

test('a refused status change is taken back, and one that is answered without data stays', async () => {
  const { server, post, changes, statusIn } = await start()
  server.switches.failNext('PATCH /content/posts/*')
  await expect(changes.changeStatus(post, 'scheduled')).rejects.toMatchObject({ statusCode: 500 })
  expect([statusIn(MORDAD), changes.state]).toEqual(['draft', []])
  server.switches.garbleNext('PATCH /content/posts/*', {})
  await changes.changeStatus(post, 'scheduled')
  expect(statusIn(MORDAD)).toBe('scheduled')
})

test('a status change without an answer is looked up, and reported as uncertain if that fails too', async () => {
  const { server, post, changes, statusIn } = await start()
  server.switches.dropNext('PATCH /content/posts/*')
  await expect(changes.changeStatus(post, 'scheduled')).rejects.toMatchObject({ statusCode: 0 })
  expect(statusIn(MORDAD)).toBe('draft')

  server.switches.loseNextAnswer('PATCH /content/posts/*')
  expect(await changes.changeStatus(post, 'scheduled')).toBe(true)
  expect(statusIn(MORDAD)).toBe('scheduled')

  server.switches.failNext('PATCH /content/posts/*', { status: 404 })
  expect(await changes.changeStatus(post, 'skipped')).toBe(true)

  server.switches.setOffline(true)
  await expect(changes.changeStatus(post, 'skipped')).rejects.toThrow('معلوم نیست')
  expect(changes.state).toEqual([])
})

test("the next account never sees the last one's posts, and none are requested while signed out", async () => {
  const { container, server, sessionStore, signIn, post, changes } = await start()
  container.subscribe(MORDAD, () => {})
  const held = server.switches.holdNext('PATCH /content/posts/*')
  const change = changes.changeStatus(post, 'scheduled')
  await held.reached
  const asked = server.received('GET /content/posts').length

  await sessionStore.clear()
  expect([container.read(MORDAD).value, changes.state]).toEqual([[], []])
  expect(server.received('GET /content/posts')).toHaveLength(asked)
  server.switches.failNext('GET /content/posts')
  await signIn('basicPlan')
  held.release()
  expect(await change).toBe(false)
  await expect(container.read(MORDAD.future)).rejects.toBeDefined()
  expect(container.read(MORDAD).value).toBeUndefined()
})

test('a month that was asked for before a change does not bring the old status back', async () => {
  const { container, server, post, changes, statusIn } = await start()
  container.subscribe(MORDAD, () => {})
  const slow = server.switches.holdNext('GET /content/posts')
  const reloaded = container.reload(MORDAD)
  await slow.reached
  await changes.changeStatus(post, 'skipped')
  slow.release()
  await reloaded
  expect(statusIn(MORDAD)).toBe('skipped')
})
