import type { ApiClient } from '~/core/network/api_client'
import { perUserProvider } from '~/core/network/api_client_provider'
import { BrandSettings } from '../domain/brand_settings'

const SETTINGS = '/content/settings'

export const brandSettingsProvider = perUserProvider(SETTINGS, BrandSettings.fromJson)

export function fetchBrandSettings(client: ApiClient, cancelToken?: AbortSignal): Promise<BrandSettings> {
  return client.demand(SETTINGS, { decode: BrandSettings.fromJson, cancelToken })
}
