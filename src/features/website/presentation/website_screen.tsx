import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function WebsiteScreen() {
  return <PlaceholderPage title="پروفایل شخصی در وب‌سایت" fallback="/more" />
}
