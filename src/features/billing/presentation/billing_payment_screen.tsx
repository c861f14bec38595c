import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function BillingPaymentScreen() {
  return <PlaceholderPage title="پرداخت سفارش" fallback="/more" />
}
