import { PlaceholderPage } from '~/design_system/placeholder_page'

export function SocialAccountsScreen() {
  return <PlaceholderPage title="شبکه‌های اجتماعی" fallback="/more" />
}
