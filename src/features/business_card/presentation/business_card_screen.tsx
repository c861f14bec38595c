import { PlaceholderPage } from '~/design_system/placeholder_page'

export function BusinessCardScreen() {
  return <PlaceholderPage title="کارت ویزیت آنلاین" fallback="/more" />
}
