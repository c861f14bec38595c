import { PlaceholderPage } from '~/design_system/placeholder_page'

export function ListingEditScreen() {
  return <PlaceholderPage title="ویرایش فایل" fallback="/more" />
}
