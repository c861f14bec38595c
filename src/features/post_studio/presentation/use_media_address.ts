import { appEnvProvider } from '~/core/config/app_env'
import { mediaPreviewUrl } from '~/core/media/media_preview_url'
import { useProvider } from '~/platform/providers/react'

/** Returns the address from which the picture of a stored path is loaded. */
export function useMediaAddress(path: string | null | undefined): string | null {
  return mediaPreviewUrl(path, useProvider(appEnvProvider).apiBaseUrl)
}
