import { PlaceholderPage } from '~/design_system/placeholder_page'

export function NotificationsScreen() {
  return <PlaceholderPage title="اعلان‌ها و پشتیبانی" fallback="/more" />
}
