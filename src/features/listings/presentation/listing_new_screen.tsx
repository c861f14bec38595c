import { PlaceholderPage } from '~/design_system/placeholder_page'

export function ListingNewScreen() {
  return <PlaceholderPage title="فایل جدید" fallback="/more" />
}
