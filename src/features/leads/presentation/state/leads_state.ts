import type { ConversationFilter } from '../../data/leads_api'
import type {
  FunnelLead,
  InboxBroadcast,
  InboxConversation,
  InboxLink,
  InboxMessage,
  InboxRule,
  SubscriberCounts,
} from '../../domain/leads_models'

export interface ThreadState {
  readonly selectedId: string | null
  /** Null while the conversation is still looked up. */
  readonly selected: InboxConversation | null
  readonly selectError?: unknown
  /** Oldest first; a reply under way is the last. */
  readonly messages: readonly InboxMessage[] | null
  readonly messagesError?: unknown
  readonly readError?: unknown
}

/** A list is null until it has come. A failed load keeps the list and sets its error. */
export interface LeadsState extends ConversationFilter, ThreadState {
  readonly conversations: readonly InboxConversation[] | null
  readonly conversationsError?: unknown
  readonly conversationPage: number
  readonly conversationTotal: number
  readonly isLoadingMore: boolean
  /** The conversations that have a reply under way. */
  readonly sendingTo: readonly string[]
  readonly link: InboxLink | null
  readonly linkError?: unknown
  readonly counts: SubscriberCounts | null
  readonly countsError?: unknown
  readonly rules: readonly InboxRule[] | null
  readonly rulesError?: unknown
  readonly togglingRules: readonly string[]
  readonly broadcasts: readonly InboxBroadcast[] | null
  readonly broadcastsError?: unknown
  readonly broadcastPage: number
  readonly broadcastTotal: number
  readonly leads: readonly FunnelLead[] | null
  readonly leadsError?: unknown
  readonly movingLeads: readonly string[]
}

export const NO_THREAD: ThreadState = {
  selectedId: null,
  selected: null,
  selectError: undefined,
  messages: null,
  messagesError: undefined,
  readError: undefined,
}

export const NOTHING_LOADED: LeadsState = {
  ...NO_THREAD,
  platform: null,
  leadsOnly: false,
  conversations: null,
  conversationPage: 1,
  conversationTotal: 0,
  isLoadingMore: false,
  sendingTo: [],
  link: null,
  counts: null,
  rules: null,
  togglingRules: [],
  broadcasts: null,
  broadcastPage: 1,
  broadcastTotal: 0,
  leads: null,
  movingLeads: [],
}

/** The thread as the page of this conversation sees it: another page may have opened another meanwhile. */
export function threadOf(state: LeadsState, conversationId: string): ThreadState {
  return state.selectedId === conversationId ? state : NO_THREAD
}
