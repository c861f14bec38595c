import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function SocialAccountsScreen() {
  return <PlaceholderPage title="شبکه‌های اجتماعی" fallback="/more" />
}
