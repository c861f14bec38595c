import { PlaceholderPage } from '~/design_system/placeholder_page'

export function ReviewsScreen() {
  return <PlaceholderPage title="نظرات مشتریان" fallback="/more" />
}
