import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function ListingTour3dScreen() {
  return <PlaceholderPage title="تور مجازی ملک" fallback="/more" />
}
