import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function GuideScreen() {
  return <PlaceholderPage title="راهنمای پنل و سوالات متداول" fallback="/more" />
}
