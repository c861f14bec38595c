import { appEnvProvider } from '~/core/config/app_env'
import { mediaPreviewUrl } from '~/core/media/media_preview_url'
import { useProvider } from '~/platform/providers/react'

/** Where the picture of a stored path is loaded from. */
export function useMediaAddress(path: string | null | undefined): string | null {
  return mediaPreviewUrl(path, useProvider(appEnvProvider).apiBaseUrl)
}
