import { useState } from 'react'
import { cx } from '~/design_system/cx'
import IconBroken from '~icons/ic/outline-broken-image'

interface ListingPictureProps {
  url: string
  /** Another number asks again for a picture that failed. */
  attempt?: number
  className: string
}

/** A photo cropped to the height of `className`: a skeleton while it loads, a broken picture when it does not. */
export function ListingPicture({ url, attempt = 0, className }: ListingPictureProps) {
  const [loadedUrl, setLoadedUrl] = useState<string | null>(null)
  const [failure, setFailure] = useState<{ url: string; attempt: number } | null>(null)
  const isLoading = loadedUrl !== url
  if (failure?.url === url && failure.attempt === attempt) {
    return (
      <div data-testid="broken-picture" className={cx('grid place-items-center bg-muted', className)}>
        <IconBroken className="size-8 text-muted-foreground" />
      </div>
    )
  }
  // The shimmer without `ZSkeleton`, which would lay the page out once more for each picture to measure it.
  return (
    <div aria-busy={isLoading} className={cx(isLoading ? 'z-skeleton-bones' : 'bg-muted', className)}>
      <img
        loading="lazy"
        src={url}
        alt=""
        decoding="async"
        draggable={false}
        onLoad={() => setLoadedUrl(url)}
        onError={() => setFailure({ url, attempt })}
        className={cx('size-full object-cover transition-opacity duration-fade', isLoading && 'opacity-0')}
      />
    </div>
  )
}
