import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function LeadsScreen() {
  return <PlaceholderPage title="سرنخ‌ها" />
}
