import { PlaceholderPage } from '~/design_system/placeholder_page'

export function ListingDraftScreen() {
  return <PlaceholderPage title="پیش‌نویس فایل" fallback="/more" />
}
