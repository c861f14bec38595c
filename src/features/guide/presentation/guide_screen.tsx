import { PlaceholderPage } from '~/design_system/placeholder_page'

export function GuideScreen() {
  return <PlaceholderPage title="راهنما" fallback="/more" />
}
