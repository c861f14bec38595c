import { perUserProvider } from '~/core/network/api_client_provider'
import { BrandSettings } from '../domain/brand_settings'

export const brandSettingsProvider = perUserProvider('/content/settings', BrandSettings.fromJson)
