import { PlaceholderPage } from '~/design_system/placeholder_page'

export function PersonalIntroScreen() {
  return <PlaceholderPage title="ویدیوی معرفی" />
}
