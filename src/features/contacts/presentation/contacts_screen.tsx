import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function ContactsScreen() {
  return <PlaceholderPage title="مخاطبان" />
}
