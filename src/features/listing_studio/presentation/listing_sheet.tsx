import { useMemo, useRef, useState } from 'react'
import { Virtualizer } from 'virtua'
import { useResolvedLink } from '~/core/media/use_resolved_link'
import { toPersianDigits } from '~/core/utils/number'
import { searchKey } from '~/core/utils/search'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZNetworkImage } from '~/design_system/content/z_network_image'
import { cx } from '~/design_system/cx'
import { ZSearchField } from '~/design_system/fields/z_search_field'
import { showZDraggableSheet } from '~/design_system/overlays/z_sheet'
import type { Listing } from '~/features/listings/exports'
import type { Navigator } from '~/platform/navigation/navigator'
import IconHouse from '~icons/ic/outline-home-work'
import IconCheck from '~icons/ic/round-check-circle'
import { listingName, studioPhotos } from '../domain/studio_selection'

interface Choice {
  listings: readonly Listing[]
  selectedId: string | undefined
}

export function showStudioListingSheet(nav: Navigator, choice: Choice) {
  return showZDraggableSheet<Listing>(nav, close => <ListingSheet {...choice} onPicked={close} />, {
    title: 'انتخاب فایل',
    snapSizes: [0.6, 0.92],
  })
}

function ListingSheet({ listings, selectedId, onPicked }: Choice & { onPicked: (listing: Listing) => void }) {
  const [search, setSearch] = useState('')
  const scrollRef = useRef<HTMLDivElement>(null)
  const keys = useMemo(
    () => listings.map(one => searchKey([one.title, one.genericCode, one.city, one.neighborhood].join(' '))),
    [listings],
  )
  const query = searchKey(search)
  const found = listings.filter((_, index) => keys[index]?.includes(query))
  return (
    <>
      <ZSearchField value={search} onChanged={setSearch} hint="جست‌وجوی عنوان، کد یا شهر" className="mx-4 mt-1 mb-3" />
      <div key={query} ref={scrollRef} className="scroller flex-1 px-4 pb-3">
        {found.length === 0 && (
          <p className="py-10 text-center text-body-medium text-muted-foreground">فایلی با این جست‌وجو پیدا نشد.</p>
        )}
        <Virtualizer data={found} scrollRef={scrollRef} as="ul" item="li">
          {listing => (
            <div key={listing.id} className="pb-3">
              <ListingRow listing={listing} isSelected={listing.id === selectedId} onTap={() => onPicked(listing)} />
            </div>
          )}
        </Virtualizer>
      </div>
    </>
  )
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
