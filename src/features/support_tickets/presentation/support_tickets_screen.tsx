import { PlaceholderPage } from '~/design_system/placeholder_page'

export function SupportTicketsScreen() {
  return <PlaceholderPage title="تیکت به پشتیبانی" fallback="/more" />
}
