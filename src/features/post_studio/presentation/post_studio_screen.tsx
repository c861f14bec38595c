import { PlaceholderPage } from '~/design_system/placeholder_page'

export function PostStudioScreen() {
  return <PlaceholderPage title="استودیو پست" fallback="/more" />
}
