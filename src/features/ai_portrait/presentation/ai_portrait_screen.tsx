import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function AiPortraitScreen() {
  return <PlaceholderPage title="پرتره هوش مصنوعی" fallback="/more" />
}
