import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function SupportTicketsScreen() {
  return <PlaceholderPage title="تیکت به پشتیبانی" fallback="/more" />
}
