import { provider } from '~/platform/providers/container'
import type { ApiClient } from '../network/api_client'
import { apiClientProvider } from '../network/api_client_provider'
import * as json from '../network/json'
import { AppNotification } from './app_notification'

const PAGE_SIZE = 20
const readList = json.jsonList(AppNotification.fromJson)
const Count = json.model({ count: json.int.or(0) })

export interface NotificationPage {
  readonly items: readonly AppNotification[]
  readonly page: number
  readonly pageSize: number
  readonly total: number
}

export class NotificationsApi {
  readonly #client: ApiClient

  constructor(client: ApiClient) {
    this.#client = client
  }

  async list(page = 1, cancelToken?: AbortSignal): Promise<NotificationPage> {
    const query = { page, page_size: PAGE_SIZE }
    const reply = await this.#client.request('/notifications', { query, decode: readList, cancelToken })
    const items = reply.data ?? []
    return {
      items,
      page: reply.page ?? page,
      pageSize: reply.pageSize ?? PAGE_SIZE,
      total: reply.total ?? items.length,
    }
  }

  async unreadCount(): Promise<number> {
    return (await this.#client.request('/notifications/unread-count', { decode: Count.fromJson })).data?.count ?? 0
  }

  async important(): Promise<AppNotification[]> {
    return (await this.#client.request('/notifications/important', { decode: readList })).data ?? []
  }

  async markRead(id: string): Promise<void> {
    await this.#client.request(`/notifications/${encodeURIComponent(id)}/read`, { method: 'POST' })
  }

  async markAllRead(): Promise<void> {
    await this.#client.request('/notifications/read-all', { method: 'POST' })
  }
}

export const notificationsApiProvider = provider(ref => new NotificationsApi(ref.watch(apiClientProvider)))
