import { useState } from 'react'
import { ZSkeleton } from '~/design_system/z_skeleton'
import IconBroken from '~icons/ic/outline-broken-image'

/** A photo cropped to the height of `className`: a skeleton while it loads, a broken picture when it does not. */
export function ListingPicture({ url, className }: { url: string; className: string }) {
  const [ended, setEnded] = useState<{ url: string; isBroken: boolean } | null>(null)
  const isLoading = ended?.url !== url
  if (!isLoading && ended.isBroken) {
    return (
      <div data-testid="broken-picture" className={`grid place-items-center bg-muted ${className}`}>
        <IconBroken className="size-8 text-muted-foreground" />
      </div>
    )
  }
  return (
    <ZSkeleton enabled={isLoading}>
      <img
        src={url}
        alt=""
        decoding="async"
        draggable={false}
        onLoad={() => setEnded({ url, isBroken: false })}
        onError={() => setEnded({ url, isBroken: true })}
        className={`w-full object-cover ${className}`}
      />
    </ZSkeleton>
  )
}
