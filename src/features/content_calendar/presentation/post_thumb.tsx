import { ZNetworkImage } from '~/design_system/content/z_network_image'
import IconPlay from '~icons/ic/round-play-arrow'

export function PostThumb({ url, isVideo }: { url: string | null; isVideo: boolean }) {
  return (
    <div aria-hidden className="relative h-20 w-14 shrink-0 overflow-clip rounded-sm">
      <ZNetworkImage url={url} className="size-full" />
      {isVideo && (
        <span className="absolute inset-0 grid place-items-center bg-gray-900/10">
          <IconPlay className="size-6 text-primary-foreground" />
        </span>
      )}
    </div>
  )
}
