import { useResolvedLink } from '~/core/media/use_resolved_link'
import { toPersianDigits } from '~/core/utils/number'
import { searchKey } from '~/core/utils/search'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { cx } from '~/design_system/cx'
import { showZSearchSheet } from '~/design_system/overlays/z_search_sheet'
import type { Listing } from '~/features/listings/exports'
import type { Navigator } from '~/platform/navigation/navigator'
import IconHouse from '~icons/ic/outline-home-work'
import IconCheck from '~icons/ic/round-check-circle'
import { listingName, studioPhotos } from '../domain/studio_selection'

interface Choice {
  listings: readonly Listing[]
  selectedId: string | undefined
}

export function showStudioListingSheet(nav: Navigator, { listings, selectedId }: Choice) {
  const keys = listings.map(one => searchKey([one.title, one.genericCode, one.city, one.neighborhood].join(' ')))
  return showZSearchSheet<Listing>(nav, {
    title: 'انتخاب فایل',
    hint: 'جست‌وجوی عنوان، کد یا شهر',
    emptyText: 'فایلی با این جست‌وجو پیدا نشد.',
    find(search) {
      const query = searchKey(search)
      return listings.filter((_, index) => keys[index]?.includes(query))
    },
    row: (listing, pick) => <ListingRow listing={listing} isSelected={listing.id === selectedId} onTap={pick} />,
  })
}

function ListingRow({ listing, isSelected, onTap }: { listing: Listing; isSelected: boolean; onTap: () => void }) {
  const photos = studioPhotos(listing)
  const url = useResolvedLink(photos[0])
  const name = listingName(listing)
  const place = [listing.city, listing.neighborhood].filter(Boolean).join('، ')
  const count = photos.length ? `${toPersianDigits(photos.length)} عکس` : 'بدون عکس'
  const subtitle = place ? `${place} · ${count}` : count
  return (
    <ZPressable
      onTap={onTap}
      semanticLabel={`${name}. ${subtitle}${isSelected ? '. انتخاب‌شده' : ''}`}
      className={cx(
        'flex min-h-18 w-full items-center gap-3 rounded-md border p-3 text-start -outline-offset-2',
        isSelected && 'border-primary inset-ring-[0.5px] inset-ring-primary',
      )}
    >
      <ZNetworkImage url={url} label="تصویر فایل" icon={IconHouse} className="h-12 w-16 shrink-0 rounded-sm" />
      <span className="min-w-0 flex-1">
        <span className="line-clamp-2 text-title-small">{name}</span>{' '}
        <span className="block text-body-small">{subtitle}</span>
      </span>
      {isSelected && <IconCheck className="text-primary" />}
    </ZPressable>
  )
}
