import { PlaceholderPage } from '~/design_system/placeholder_page'

export function NotFoundScreen() {
  return <PlaceholderPage title="این صفحه پیدا نشد" fallback="/" />
}
