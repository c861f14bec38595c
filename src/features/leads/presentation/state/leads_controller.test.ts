import { expect, test } from 'vitest'
import { errorMessage } from '~/core/network/api_error'
import { demoContainer } from '~/testing/demo_container'
import { conversationsOf } from '../../../../../server/seeds/conversations'
import { rulesOf } from '../../../../../server/seeds/leads'
import type { FunnelLead, InboxRule } from '../../domain/leads_models'
import { leadsControllerProvider } from './leads_controller'
import { tickTab } from './tab_loads'

const LIST = 'GET /inbox/conversations'
const MESSAGES = 'GET /inbox/conversations/*/messages'
const REPLY = 'POST /inbox/conversations/*/messages'
const READ = 'POST /inbox/conversations/*/read'
const FIRST = 'main-conversation-1'
const SECOND = 'main-conversation-2'

function start() {
  const demo = demoContainer({ prepare: server => server.switches.holdJobs() })
  demo.container.listen(leadsControllerProvider, () => {})
  const leads = demo.container.read(leadsControllerProvider)
  const queries = (pattern: string) => demo.server.received(pattern).map(({ query }) => query)
  const texts = () => leads.state.messages?.map(({ text }) => text)
  return { ...demo, switches: demo.server.switches, leads, queries, texts }
}

test('a next page is merged by id, and a reload fetches every loaded page, once at a time', async () => {
  const { leads, switches, queries } = start()
  await leads.loadConversations()
  // The last becomes the first, so the fiftieth slides to the second page.
  switches.customerWrites('سلام', 'main-conversation-64')
  await leads.loadConversations({ more: true })
  expect(leads.state).toMatchObject({ conversations: { length: 63 }, conversationTotal: 64, isLoadingMore: false })

  await Promise.all([leads.loadConversations(), leads.loadConversations()])
  expect(queries(LIST)).toEqual(['1', '2', '1', '2'].map(page => ({ page, page_size: '50' })))
  expect(leads.state.conversations).toMatchObject({ length: 64, 0: { id: 'main-conversation-64' } })
})

test.each(['release', 'cut'] as const)('an older filter touches neither the list nor the error: %s', async end => {
  const { leads, switches, queries } = start()
  const held = switches.holdNext(LIST)
  const older = leads.loadConversations()
  await held.reached
  await leads.filter({ platform: 'bale', leadsOnly: true })
  held[end]()
  await older
  expect(queries(LIST)[1]).toEqual({ page: '1', page_size: '50', platform: 'bale', lead: 'true' })
  expect(new Set(leads.state.conversations?.map(one => `${one.platform} ${one.isLead}`))).toEqual(
    new Set(['bale true']),
  )
  expect(leads.state.conversationsError).toBeUndefined()
})

test('a conversation outside the list is looked up without the filter; an unknown one says so', async () => {
  const { leads, account, queries, texts } = start()
  Object.assign(conversationsOf(account)[0] ?? {}, { id: 'a/b c' })
  await leads.filter({ platform: 'bale' })
  await leads.open('a/b c')
  expect(queries(LIST)[1]).toEqual({ id: 'a/b c', page: '1', page_size: '1' })
  expect(texts()).toHaveLength(3)
  await leads.open('gone')
  expect(errorMessage(leads.state.selectError)).toBe('این گفتگو پیدا نشد.')
})

test('a read mark is retried, repeated for new messages, and its warning goes once it is known to have arrived', async () => {
  const { leads, switches, queries } = start()
  switches.failNext(READ)
  await leads.open(FIRST)
  expect(leads.state).toMatchObject({ readError: expect.anything(), selected: { unreadCount: 1 } })
  await leads.retryRead()
  expect(leads.state).toMatchObject({ readError: undefined, selected: { unreadCount: 0 } })

  switches.customerWrites('هستید؟')
  switches.loseNextAnswer(READ)
  await leads.loadConversations()
  expect(leads.state.readError).toBeDefined()
  await leads.loadConversations()
  expect(leads.state.readError).toBeUndefined()
  expect(queries(READ)).toHaveLength(3)
})

test('a reply shows at once, and no reload takes it away while it is under way', async () => {
  const { leads, switches, queries, texts } = start()
  await leads.loadConversations()
  await leads.open(SECOND)
  const older = switches.holdNext(MESSAGES)
  const reload = leads.loadMessages()
  await older.reached
  const reply = switches.holdNext(REPLY)
  const sent = leads.send('بله')
  older.release()
  await Promise.all([reload, leads.loadMessages(), leads.send('دوباره')])
  expect(leads.state.messages?.at(-1)).toMatchObject({ id: expect.stringMatching(/^pending:/), text: 'بله' })
  reply.release()
  await sent
  expect(leads.state.messages?.at(-1)?.id).toHaveLength(26)
  expect(leads.state.conversations?.[1]).toMatchObject({ id: SECOND, lastMessage: 'بله' })
  expect([texts()?.length, queries(MESSAGES).length, queries(REPLY).length]).toEqual([4, 2, 1])

  switches.garbleNext(REPLY, { data: null })
  await leads.send('بی‌پاسخ')
  switches.dropNext(REPLY)
  await expect(leads.send('نرسیده')).rejects.toThrow()
  expect(leads.state.messages?.at(-1)).toMatchObject({ id: '', text: 'بی‌پاسخ' })
})

test('a thread that is opened during a send or a load gets its messages', async () => {
  const { leads, switches, texts } = start()
  const first = switches.holdNext(MESSAGES)
  void leads.open(FIRST)
  await first.reached
  leads.close()
  await leads.open(FIRST)
  expect(texts()).toHaveLength(3)

  const reply = switches.holdNext(REPLY)
  void leads.send('بله')
  await leads.open(SECOND)
  expect(texts()).toHaveLength(3)
  await leads.open(FIRST)
  expect(leads.state.messages).toBeNull()
  reply.release()
  await expect.poll(texts).toMatchObject({ length: 4, 3: 'بله' })
})

test('a switch waits for the server, sends the whole rule once, and outlasts an older load', async () => {
  const { leads, server, switches, account } = start()
  await leads.loadRules()
  const rule = leads.state.rules?.[2] as InboxRule
  const older = switches.holdNext('GET /inbox/rules')
  const load = leads.loadRules()
  await older.reached
  rulesOf(account).pop()
  const switched = Promise.all([leads.toggleRule(rule), leads.toggleRule(rule)])
  expect(leads.state).toMatchObject({ togglingRules: [rule.id], rules: { 2: { enabled: true } } })
  await switched
  older.release()
  await load
  expect(leads.state).toMatchObject({ togglingRules: [], rules: { length: 3, 2: { enabled: false } } })
  expect(server.received('PUT /inbox/rules/*').map(({ body }) => body)).toEqual([
    {
      keyword: rule.keyword,
      reply: rule.reply,
      listing_id: 'main-listing-1',
      platforms: rule.platforms,
      enabled: false,
    },
  ])
})

test('a lead moves at once, stays through reloads of any age, and goes back when it is refused', async () => {
  const { leads, switches } = start()
  const first = () => leads.state.leads?.[0] as FunnelLead
  await leads.loadLeads()
  const before = switches.holdNext('GET /inbox/leads')
  const load = leads.loadLeads()
  await before.reached
  await leads.changeStage(first(), 'converted')
  before.release()
  await load
  expect(first().stage).toBe('converted')

  await expect.poll(() => Date.parse(first().lastTouchAt ?? '')).toBeGreaterThan(Date.now() - 600_000)
  const during = switches.holdNext('GET /inbox/leads')
  const reload = leads.loadLeads()
  await during.reached
  const change = switches.holdNext('PATCH /inbox/leads/*/stage')
  const moved = leads.changeStage(first(), 'aware')
  during.release()
  await reload
  expect(first().stage).toBe('aware')
  change.cut()
  await expect(moved).rejects.toThrow()
  expect([first().stage, leads.state.movingLeads]).toEqual(['converted', []])
})

test('a link without data is a link without bots', async () => {
  const { leads, switches } = start()
  switches.garbleNext('GET /inbox/link', { data: null })
  await leads.loadLink()
  expect(leads.state.link).toMatchObject({ telegram: null, bale: null })
})

test('in 30 ticks the list reloads twice and the thread three times; broadcasts only while one is queued', async () => {
  const { leads, switches, queries } = start()
  const ticksOf = async (tab: 'inbox' | 'broadcast' | 'rules', count: number) => {
    for (let tick = 1; tick <= count; tick++) await tickTab(leads, tab, tick)
  }
  await Promise.all([leads.loadConversations(), leads.loadBroadcasts()])
  await leads.open('main-conversation-4')
  await ticksOf('inbox', 30)
  await ticksOf('rules', 30)
  await ticksOf('broadcast', 4)
  expect([LIST, MESSAGES, 'GET /inbox/broadcasts'].map(call => queries(call).length)).toEqual([3, 4, 1])

  await leads.api.broadcast({ text: 'سلام', listingId: '', mediaUrls: [], platforms: ['bale'] })
  await leads.reloadChanged('broadcasts')
  switches.finishJobs()
  await ticksOf('broadcast', 6)
  expect(queries('GET /inbox/broadcasts')).toHaveLength(3)
  expect(leads.state.broadcasts?.[0]).toMatchObject({ status: 'done', sentCount: 46 })
})

test('another account gets an empty controller, and the old one loads no more', async () => {
  const { leads, container, signIn, queries } = start()
  await leads.loadRules()
  await signIn('paused')
  expect(container.read(leadsControllerProvider).state.rules).toBeNull()
  await leads.loadRules()
  expect(queries('GET /inbox/rules')).toHaveLength(1)
})
