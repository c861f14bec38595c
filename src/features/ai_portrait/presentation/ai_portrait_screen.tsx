import { PlaceholderPage } from '~/design_system/placeholder_page'

export function AiPortraitScreen() {
  return <PlaceholderPage title="پرتره هوش مصنوعی" fallback="/more" />
}
