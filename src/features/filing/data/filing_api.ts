import type { ApiClient, Page } from '~/core/network/api_client'
import { apiClientProvider } from '~/core/network/api_client_provider'
import { provider } from '~/platform/providers/container'
import { PAGE_SIZE } from '../domain/filing_feed'
import { type FilingFilters, toApiQuery } from '../domain/filing_filters'
import {
  type AreaItem,
  City,
  FilingAd,
  FilingArea,
  type FilingPersonalPatch,
  FilingPersonalState,
  type FilingPrecision,
  FilingSettings,
  patchToJson,
} from '../domain/filing_models'

export class FilingApi {
  readonly #client: ApiClient

  constructor(client: ApiClient) {
    this.#client = client
  }

  ads(filters: FilingFilters, page = 1, cancelToken?: AbortSignal): Promise<Page<FilingAd>> {
    const query = toApiQuery(filters)
    return this.#client.page('/filing/ads', FilingAd.fromJson, { page, pageSize: PAGE_SIZE, query, cancelToken })
  }

  async area(cancelToken?: AbortSignal): Promise<FilingArea> {
    const { data } = await this.#client.request('/filing/area', { decode: FilingArea.fromJson, cancelToken })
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

  options(cancelToken?: AbortSignal): Promise<readonly City[]> {
    return this.#client.list('/filing/options', City.fromJson, { cancelToken })
  }

  async updatePersonal(adId: string, patch: FilingPersonalPatch): Promise<FilingPersonalState | null> {
    const { data } = await this.#client.request(`/filing/ads/${encodeURIComponent(adId)}/personal`, {
      method: 'PATCH',
      body: patchToJson(patch),
      decode: FilingPersonalState.fromJson,
    })
    return data
  }

  async settings(cancelToken?: AbortSignal): Promise<FilingSettings> {
    const { data } = await this.#client.request('/filing/settings', { decode: FilingSettings.fromJson, cancelToken })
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
