import { PlaceholderPage } from '~/design_system/placeholder_page'

export function LeadsScreen() {
  return <PlaceholderPage title="سرنخ‌ها" />
}
