import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function ListingStudioScreen() {
  return <PlaceholderPage title="استودیو آگهی" fallback="/more" />
}
