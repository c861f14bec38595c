import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function BusinessCardScreen() {
  return <PlaceholderPage title="کارت ویزیت آنلاین" fallback="/more" />
}
