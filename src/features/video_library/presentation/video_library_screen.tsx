import { PlaceholderPage } from '~/design_system/placeholder_page'

export function VideoLibraryScreen() {
  return <PlaceholderPage title="کتابخانه ویدیو" fallback="/more" />
}
