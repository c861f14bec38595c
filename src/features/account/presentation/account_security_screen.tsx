import { PlaceholderPage } from '~/design_system/placeholder_page'

export function AccountSecurityScreen() {
  return <PlaceholderPage title="امنیت حساب" fallback="/more" />
}
