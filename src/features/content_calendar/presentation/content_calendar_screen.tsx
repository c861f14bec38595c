import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function ContentCalendarScreen() {
  return <PlaceholderPage title="تقویم محتوا" fallback="/more" />
}
