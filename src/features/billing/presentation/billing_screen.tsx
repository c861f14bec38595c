import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function BillingScreen() {
  return <PlaceholderPage title="صورت‌حساب و اعتبار" fallback="/more" />
}
