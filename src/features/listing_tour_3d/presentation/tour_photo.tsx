import type { ComponentProps } from 'react'
import { useResolvedLink } from '~/core/media/use_resolved_link'
import { ZNetworkImage } from '~/design_system/content/z_network_image'

type TourPhotoProps = Omit<ComponentProps<typeof ZNetworkImage>, 'url'> & { path: string | undefined }

export function TourPhoto({ path, ...picture }: TourPhotoProps) {
  return <ZNetworkImage url={useResolvedLink(path)} placeholder="icon" {...picture} />
}
