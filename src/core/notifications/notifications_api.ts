import { provider } from '~/platform/providers/container'
import type { ApiClient, Page } from '../network/api_client'
import { apiClientProvider } from '../network/api_client_provider'
import * as json from '../network/json'
import { AppNotification } from './app_notification'

const PAGE_SIZE = 20
const Count = json.model({ count: json.int.or(0) })

export class NotificationsApi {
  readonly #client: ApiClient

  constructor(client: ApiClient) {
    this.#client = client
  }

  list(page = 1, cancelToken?: AbortSignal): Promise<Page<AppNotification>> {
    return this.#client.page('/notifications', AppNotification.fromJson, { page, pageSize: PAGE_SIZE, cancelToken })
  }

  async unreadCount(cancelToken?: AbortSignal): Promise<number> {
    const { data } = await this.#client.request('/notifications/unread-count', { decode: Count.fromJson, cancelToken })
    return data?.count ?? 0
  }

  important(cancelToken?: AbortSignal): Promise<AppNotification[]> {
    return this.#client.list('/notifications/important', AppNotification.fromJson, { cancelToken })
  }

  async markRead(id: string): Promise<void> {
    await this.#client.request(`/notifications/${encodeURIComponent(id)}/read`, { method: 'POST' })
  }

  async markAllRead(): Promise<void> {
    await this.#client.request('/notifications/read-all', { method: 'POST' })
  }
}

export const notificationsApiProvider = provider(ref => new NotificationsApi(ref.watch(apiClientProvider)))
