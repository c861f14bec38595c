import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function PostStudioScreen() {
  return <PlaceholderPage title="پست‌ساز" fallback="/more" />
}
