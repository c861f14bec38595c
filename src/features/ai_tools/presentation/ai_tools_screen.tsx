import { PlaceholderPage } from '~/design_system/placeholder_page'

export function AiToolsScreen() {
  return <PlaceholderPage title="ابزارهای هوش مصنوعی" fallback="/more" />
}
