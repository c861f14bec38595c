import { PlaceholderPage } from '~/design_system/placeholder_page'

export function NotificationsScreen() {
  return <PlaceholderPage title="اعلان‌ها" fallback="/more" />
}
