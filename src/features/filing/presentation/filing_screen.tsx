import { PlaceholderPage } from '~/design_system/placeholder_page'

export function FilingScreen() {
  return <PlaceholderPage title="فایلینگ" />
}
