import { PlaceholderPage } from '~/design_system/placeholder_page'

export function BillingPaymentScreen() {
  return <PlaceholderPage title="پرداخت" fallback="/more" />
}
