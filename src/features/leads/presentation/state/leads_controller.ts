import type { Page } from '~/core/network/api_client'
import { AppException } from '~/core/network/api_error'
import { provider } from '~/platform/providers/container'
import { Store } from '~/platform/state/store'
import { type ConversationFilter, type LeadsApi, leadsApiProvider } from '../../data/leads_api'
import { PENDING_PREFIX } from '../../domain/conversation_rules'
import type { FunnelLead, InboxConversation, InboxMessage, InboxRule, LeadStage } from '../../domain/leads_models'
import { KeyedLoads } from './keyed_loads'
import { type LeadsState, NO_THREAD, NOTHING_LOADED } from './leads_state'

/** Each has its error in the state, under its name. */
type LoadKey = 'conversations' | 'select' | 'messages' | 'link' | 'counts' | 'rules' | 'broadcasts' | 'leads'

/**
 * All that the four tabs and the open thread show, shared by every leads page. A load keeps its failure in the state;
 * a change hands its failure to the caller.
 */
export class LeadsController extends Store<LeadsState> {
  readonly api: LeadsApi
  readonly #loads = new KeyedLoads<LoadKey | `read:${string}`>(this)

  constructor(api: LeadsApi) {
    super(NOTHING_LOADED)
    this.api = api
  }

  /** Reloads every page that was loaded so far; with `more` it fetches the next. */
  loadConversations({ more = false } = {}): Promise<void> {
    return this.#load('conversations', async signal => {
      this.set({ isLoadingMore: more })
      const read = (page: number) => this.api.conversations(page, this.state, signal)
      const { items, page, total } = await readPages(read, this.state.conversationPage, more).finally(() => {
        if (!signal.aborted) this.set({ isLoadingMore: false })
      })
      signal.throwIfAborted()
      const all = [...((more && this.state.conversations) || []), ...items]
      // One that slid to the next page between two requests keeps its first place, with its newest content.
      const conversations = [...new Map(all.map(one => [one.id, one])).values()]
      this.set({ conversations, conversationPage: page, conversationTotal: total, conversationsError: undefined })
      await this.#refreshSelected(signal)
    })
  }

  filter(change: Partial<ConversationFilter>): Promise<void> {
    this.#loads.cancel('conversations')
    this.set({ ...change, conversationPage: 1, conversations: null, conversationsError: undefined })
    return this.loadConversations()
  }

  async open(id: string): Promise<void> {
    if (this.state.selectedId === id && (this.state.selected || this.#loads.has('select'))) return
    this.#loads.cancel('select', 'messages')
    this.set({ ...NO_THREAD, selectedId: id, selected: this.#listed(id) })
    await this.#load('select', async signal => {
      const selected = this.state.selected ?? (await this.api.conversation(id, signal))
      signal.throwIfAborted()
      if (!selected) throw new AppException('این گفتگو پیدا نشد.')
      this.set({ selected })
      await Promise.all([this.loadMessages(), this.#markRead(selected)])
    })
  }

  close(): void {
    this.#loads.cancel('select', 'messages')
    this.set(NO_THREAD)
  }

  /** Not while a reply to this conversation is under way: the answer could not say whether it holds that reply. */
  async loadMessages(): Promise<void> {
    const id = this.state.selectedId
    if (id === null || this.state.sendingTo.includes(id)) return
    await this.#fetch('messages', signal => this.api.messages(id, signal))
  }

  async retryRead(): Promise<void> {
    if (this.state.selected) await this.#markRead(this.state.selected)
  }

  /** The reply shows at once, and is taken away again when the call fails. */
  async send(text: string): Promise<void> {
    const id = this.state.selectedId
    if (id === null || this.state.sendingTo.includes(id)) return
    const createdAt = new Date().toISOString()
    const pendingId = PENDING_PREFIX + Date.now()
    const pending: InboxMessage = { id: pendingId, direction: 'outbound', text, autoReply: false, createdAt }
    this.#loads.cancel('messages')
    this.set({
      sendingTo: [...this.state.sendingTo, id],
      messages: this.state.messages && [...this.state.messages, pending],
    })
    let sent: InboxMessage[] = []
    try {
      sent = [(await this.api.reply(id, text)) ?? { ...pending, id: '' }]
      this.set({
        conversations: changed(this.state.conversations, id, { lastMessage: text, lastMessageAt: createdAt }),
      })
    } finally {
      const messages = this.state.messages?.flatMap(message => (message === pending ? sent : message)) ?? null
      this.set({ sendingTo: without(this.state.sendingTo, id), messages })
      // Opened anew meanwhile, the thread has been waiting for this.
      if (this.state.selectedId === id && messages === null) void this.loadMessages()
    }
  }

  loadLink(): Promise<void> {
    return this.#fetch('link', signal => this.api.link(signal))
  }

  loadCounts(): Promise<void> {
    return this.#fetch('counts', signal => this.api.subscribers(signal))
  }

  loadRules(): Promise<void> {
    return this.#fetch('rules', signal => this.api.rules(signal))
  }

  loadBroadcasts({ more = false } = {}): Promise<void> {
    return this.#load('broadcasts', async signal => {
      const read = (page: number) => this.api.broadcasts(page, signal)
      const { items, page, total } = await readPages(read, this.state.broadcastPage, more)
      signal.throwIfAborted()
      const broadcasts = [...((more && this.state.broadcasts) || []), ...items]
      this.set({ broadcasts, broadcastPage: page, broadcastTotal: total, broadcastsError: undefined })
    })
  }

  loadLeads(): Promise<void> {
    return this.#fetch('leads', async signal => {
      const fetched = await this.api.leads(signal)
      const moving = this.state.leads?.filter(({ id }) => this.state.movingLeads.includes(id))
      return fetched.map(lead => moving?.find(({ id }) => id === lead.id) ?? lead)
    })
  }

  /** After a write. A load that is under way would bring the list as it was before, so it gives way. */
  reloadChanged(list: 'rules' | 'broadcasts' | 'leads'): Promise<void> {
    this.#loads.cancel(list)
    if (list === 'rules') return this.loadRules()
    return list === 'leads' ? this.loadLeads() : this.loadBroadcasts()
  }

  /** The lead moves at once, and back when the call fails. */
  async changeStage({ id, stage: before }: FunnelLead, stage: LeadStage): Promise<void> {
    if (this.state.movingLeads.includes(id)) return
    this.set({ movingLeads: [...this.state.movingLeads, id], leads: changed(this.state.leads, id, { stage }) })
    try {
      await this.api.stage(id, stage)
      if (this.#loads.has('leads')) void this.reloadChanged('leads')
    } catch (error) {
      this.set({ leads: changed(this.state.leads, id, { stage: before }) })
      throw error
    } finally {
      this.set({ movingLeads: without(this.state.movingLeads, id) })
    }
  }

  /** The switch keeps its place until the server has agreed. */
  async toggleRule(rule: InboxRule): Promise<void> {
    const { id } = rule
    if (this.signal.aborted || this.state.togglingRules.includes(id)) return
    this.set({ togglingRules: [...this.state.togglingRules, id] })
    try {
      const enabled = !rule.enabled
      await this.api.saveRule(id, { ...rule, text: rule.reply, listingId: rule.listingId ?? '', enabled })
      this.set({ rules: changed(this.state.rules, id, { enabled }) })
      await this.reloadChanged('rules')
    } finally {
      this.set({ togglingRules: without(this.state.togglingRules, id) })
    }
  }

  #listed(id: string): InboxConversation | null {
    return this.state.conversations?.find(conversation => conversation.id === id) ?? null
  }

  async #refreshSelected(signal: AbortSignal) {
    const id = this.state.selectedId
    if (id === null) return
    const selected = this.#listed(id) ?? (this.#loads.has('select') ? null : await this.api.conversation(id, signal))
    if (!selected || this.state.selectedId !== id) return
    // Without unread messages a failed read mark has reached the server after all.
    this.set(selected.unreadCount === 0 ? { selected, readError: undefined } : { selected })
    await this.#markRead(selected)
  }

  async #markRead({ id, unreadCount }: InboxConversation) {
    if (unreadCount === 0) return
    await this.#loads.run(
      `read:${id}`,
      async () => {
        await this.api.read(id)
        const { selected, conversations } = this.state
        this.set({
          conversations: changed(conversations, id, { unreadCount: 0 }),
          ...(selected?.id === id && { selected: { ...selected, unreadCount: 0 }, readError: undefined }),
        })
      },
      readError => {
        if (this.state.selectedId === id) this.set({ readError })
      },
    )
  }

  #load(key: LoadKey, load: (signal: AbortSignal) => Promise<void>) {
    return this.#loads.run(key, load, error => this.set({ [`${key}Error`]: error }))
  }

  /** A load whose answer is the state's member of the same name. */
  #fetch<Key extends LoadKey & keyof LeadsState>(key: Key, read: (signal: AbortSignal) => Promise<LeadsState[Key]>) {
    return this.#load(key, async signal => {
      const value = await read(signal)
      if (!signal.aborted) this.set({ [key]: value, [`${key}Error`]: undefined })
    })
  }
}

/** The page after `loadedPages` with `more`, else all of the loaded ones again, one after another. */
async function readPages<T>(read: (page: number) => Promise<Page<T>>, loadedPages: number, more: boolean) {
  const page = more ? loadedPages + 1 : loadedPages
  const items: T[] = []
  let total = 0
  for (let next = more ? page : 1; next <= page; next++) {
    const answer = await read(next)
    items.push(...answer.items)
    total = answer.hasTotal ? answer.total : 0
  }
  return { items, page, total }
}

function changed<T extends { id: string }>(items: readonly T[] | null, id: string, change: Partial<T>): T[] | null {
  return items?.map(item => (item.id === id ? { ...item, ...change } : item)) ?? null
}

const without = (ids: readonly string[], id: string) => ids.filter(other => other !== id)

export const leadsControllerProvider = provider(
  ref => {
    const controller = new LeadsController(ref.watch(leadsApiProvider))
    ref.onDispose(controller.attach())
    return controller
  },
  { autoDispose: true },
)
