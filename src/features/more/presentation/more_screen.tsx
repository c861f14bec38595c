import { PlaceholderPage } from '~/design_system/placeholder_page'

export function MoreScreen() {
  return <PlaceholderPage title="بیشتر" />
}
