import { PlaceholderPage } from '~/design_system/placeholder_page'

export function TermsScreen() {
  return <PlaceholderPage title="قوانین و مقررات" />
}
