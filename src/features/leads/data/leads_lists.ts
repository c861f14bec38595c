import { asyncNotifierProvider, futureProvider, type Ref } from '~/platform/providers/container'
import type { InboxBroadcast } from '../domain/leads_models'
import { EditedList } from './edited_list'
import { leadsApiProvider } from './leads_api'
import { LongList } from './long_list'

class BroadcastsController extends LongList<InboxBroadcast> {
  protected read(page: number, ref: Ref) {
    return ref.watch(leadsApiProvider).broadcasts(page, ref.signal)
  }
}

export const broadcastsProvider = asyncNotifierProvider(() => new BroadcastsController())
export const rulesProvider = asyncNotifierProvider(() => new EditedList((api, signal) => api.rules(signal)))
export const funnelProvider = asyncNotifierProvider(() => new EditedList((api, signal) => api.leads(signal)))
export const botLinkProvider = futureProvider(ref => ref.watch(leadsApiProvider).link(ref.signal))
export const subscribersProvider = futureProvider(ref => ref.watch(leadsApiProvider).subscribers(ref.signal))
