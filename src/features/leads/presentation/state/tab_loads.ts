import type { Container, FutureProvider } from '~/platform/providers/container'
import { conversationProvider, conversationsProvider } from '../../data/conversations'
import {
  botLinkProvider,
  broadcastsProvider,
  funnelProvider,
  rulesProvider,
  subscribersProvider,
} from '../../data/leads_lists'
import { threadProvider } from '../../data/thread'
import type { LeadsTab } from '../../domain/leads_access'

export const TICK_MS = 1000

export const TAB_DATA: Record<LeadsTab, FutureProvider<unknown>[]> = {
  inbox: [conversationsProvider, botLinkProvider],
  rules: [rulesProvider],
  broadcast: [broadcastsProvider, subscribersProvider],
  funnel: [funnelProvider],
}

/** Runs the loads that are due at the page's `count`th tick. */
export function tickTab(container: Container, tab: LeadsTab, conversationId: string | null, count: number): void {
  if (tab === 'inbox' && count % 15 === 0) {
    container.invalidateIdle(conversationsProvider)
    if (conversationId !== null) container.invalidateIdle(conversationProvider(conversationId))
  }
  if (conversationId !== null && count % 10 === 0) void container.read(threadProvider(conversationId).notifier).reload()
  if (tab !== 'broadcast' || count % 2 !== 0) return
  const isSending = container.read(broadcastsProvider).value?.items.some(({ status }) => status === 'queued')
  if (isSending) container.invalidateIdle(broadcastsProvider)
}
