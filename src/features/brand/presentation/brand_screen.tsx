import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function BrandScreen() {
  return <PlaceholderPage title="تنظیمات برند" fallback="/more" />
}
