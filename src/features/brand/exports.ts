export { brandSettingsProvider } from './data/brand_settings_provider'
export { BrandSettings } from './domain/brand_settings'
