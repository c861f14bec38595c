import { PlaceholderPage } from '~/design_system/placeholder_page'

export function AdsScreen() {
  return <PlaceholderPage title="تبلیغات" fallback="/more" />
}
