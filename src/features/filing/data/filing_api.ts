import type { ApiClient } from '~/core/network/api_client'
import { apiClientProvider } from '~/core/network/api_client_provider'
import { jsonList } from '~/core/network/json'
import { provider } from '~/platform/providers/container'
import { type FilingFilters, toApiQuery } from '../domain/filing_filters'
import {
  type AreaItem,
  City,
  FilingAd,
  type FilingAdsPage,
  FilingArea,
  type FilingPersonalPatch,
  FilingPersonalState,
  type FilingPrecision,
  FilingSettings,
  patchToJson,
} from '../domain/filing_models'

export const PAGE_SIZE = 20

export class FilingApi {
  readonly #client: ApiClient

  constructor(client: ApiClient) {
    this.#client = client
  }

  async ads(filters: FilingFilters, page = 1, cancelToken?: AbortSignal): Promise<FilingAdsPage> {
    const query = { page, page_size: PAGE_SIZE, ...toApiQuery(filters) }
    const reply = await this.#client.request('/filing/ads', { query, decode: jsonList(FilingAd.fromJson), cancelToken })
    const items = reply.data ?? []
    return { items, total: reply.total ?? items.length, page: reply.page ?? page }
  }

  async area(): Promise<FilingArea> {
    const { data } = await this.#client.request('/filing/area', { decode: FilingArea.fromJson })
    return data ?? FilingArea.fromJson({})
  }

  /** An answer with `pending` means that the change was taken as a request, and the old areas stay in force. */
  async selectArea(areas: readonly AreaItem[]): Promise<FilingArea> {
    const { data } = await this.#client.request('/filing/area', {
      method: 'POST',
      body: { areas },
      decode: FilingArea.fromJson,
    })
    return data ?? FilingArea.fromJson({})
  }

  async options(): Promise<readonly City[]> {
    const { data } = await this.#client.request('/filing/options', { decode: jsonList(City.fromJson) })
    return data ?? []
  }

  async updatePersonal(adId: string, patch: FilingPersonalPatch): Promise<FilingPersonalState | null> {
    const { data } = await this.#client.request(`/filing/ads/${encodeURIComponent(adId)}/personal`, {
      method: 'PATCH',
      body: patchToJson(patch),
      decode: FilingPersonalState.fromJson,
    })
    return data
  }

  async settings(): Promise<FilingSettings> {
    const { data } = await this.#client.request('/filing/settings', { decode: FilingSettings.fromJson })
    return data ?? FilingSettings.fromJson({})
  }

  async saveSettings(precision: FilingPrecision): Promise<FilingSettings> {
    const { data } = await this.#client.request('/filing/settings', {
      method: 'PUT',
      body: { precision },
      decode: FilingSettings.fromJson,
    })
    return data ?? { precision }
  }
}

export const filingApiProvider = provider(ref => new FilingApi(ref.watch(apiClientProvider)))
