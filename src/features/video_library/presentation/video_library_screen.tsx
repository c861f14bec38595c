import { PlaceholderPage } from '~/design_system/page/placeholder_page'

export function VideoLibraryScreen() {
  return <PlaceholderPage title="کتابخانه ویدیو" fallback="/more" />
}
