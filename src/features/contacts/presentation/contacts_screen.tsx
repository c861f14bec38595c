import { PlaceholderPage } from '~/design_system/placeholder_page'

export function ContactsScreen() {
  return <PlaceholderPage title="مخاطبان" />
}
