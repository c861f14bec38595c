import { PlaceholderPage } from '~/design_system/placeholder_page'

export function OnboardingScreen() {
  return <PlaceholderPage title="راه‌اندازی" />
}
