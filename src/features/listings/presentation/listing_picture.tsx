import { useState } from 'react'
import { cx } from '~/design_system/cx'
import IconBroken from '~icons/ic/outline-broken-image'

/** A photo cropped to the height of `className`: a skeleton while it loads, a broken picture when it does not. */
export function ListingPicture({ url, className }: { url: string; className: string }) {
  const [ended, setEnded] = useState<{ url: string; isBroken: boolean } | null>(null)
  const isLoading = ended?.url !== url
  if (!isLoading && ended.isBroken) {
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
        src={url}
        alt=""
        decoding="async"
        draggable={false}
        onLoad={() => setEnded({ url, isBroken: false })}
        onError={() => setEnded({ url, isBroken: true })}
        className={cx('size-full object-cover transition-opacity duration-fade', isLoading && 'opacity-0')}
      />
    </div>
  )
}
