import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function ReviewsScreen() {
  return <PlaceholderPage title="نظرات مشتریان" fallback="/more" />
}
