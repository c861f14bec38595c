import type { LeadsTab } from '../../domain/leads_access'
import type { LeadsController } from './leads_controller'

export const TICK_MS = 1000

/** Reloads all that the tab shows. */
export function refreshTab(controller: LeadsController, tab: LeadsTab): Promise<unknown> {
  switch (tab) {
    case 'inbox':
      return Promise.all([controller.loadConversations(), controller.loadLink(), controller.loadMessages()])
    case 'rules':
      return controller.loadRules()
    case 'broadcast':
      return Promise.all([controller.loadBroadcasts(), controller.loadCounts()])
    case 'funnel':
      return controller.loadLeads()
  }
}

/** Runs the loads that are due at the page's `count`th tick. */
export function tickTab(controller: LeadsController, tab: LeadsTab, count: number): Promise<unknown> {
  const isSending = controller.state.broadcasts?.some(({ status }) => status === 'queued')
  return Promise.all([
    tab === 'inbox' && count % 15 === 0 && controller.loadConversations(),
    tab === 'inbox' && count % 10 === 0 && controller.loadMessages(),
    tab === 'broadcast' && count % 2 === 0 && isSending && controller.loadBroadcasts(),
  ])
}
