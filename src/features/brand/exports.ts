export { brandSettingsProvider } from './data/brand_settings_provider'
