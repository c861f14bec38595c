import type { ComponentProps } from 'react'
import { appEnvProvider } from '~/core/config/app_env'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { useContainer } from '~/platform/providers/react'

/** The address of a listing's or a scene's photo; null without one. */
export function usePhotoUrl(path: string | undefined): string | null {
  const { apiBaseUrl } = useContainer().read(appEnvProvider)
  return path && URL.canParse(path, apiBaseUrl) ? new URL(path, apiBaseUrl).href : null
}

type TourPhotoProps = Omit<ComponentProps<typeof ZNetworkImage>, 'url'> & { path: string | undefined }

export function TourPhoto({ path, ...picture }: TourPhotoProps) {
  return <ZNetworkImage url={usePhotoUrl(path)} placeholder="icon" {...picture} />
}
