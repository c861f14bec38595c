import type { Ref } from 'react'
import { formatJalaliLong } from '~/core/utils/date_time'
import { fromJalali } from '~/core/utils/jalali_calendar'
import { toPersianDigits } from '~/core/utils/number'
import { ZToolbarButton } from '~/design_system/buttons/z_filter_button'
import { ZRemovableChip } from '~/design_system/choices/z_removable_chip'
import { ZSearchField } from '~/design_system/fields/z_search_field'
import { ZCollapse } from '~/design_system/motion/z_collapse'
import { useDisplay } from '~/platform/device/display'
import { useNavigator } from '~/platform/navigation/page'
import { useStore } from '~/platform/state/store'
import IconDown from '~icons/ic/round-arrow-downward'
import IconUp from '~icons/ic/round-arrow-upward'
import { activeCount, FILTER_LABELS, type PostListQuery, SORT_LABELS } from '../../domain/post_list'
import { showPostFilterSheet } from './post_filter_sheet'
import type { PostListController } from './post_list_controller'

interface PostListToolbarProps {
  list: PostListController
  count: number | null
  /** The page moves the focus to the count when the pressed button disappears. */
  countRef: Ref<HTMLParagraphElement>
}

export function PostListToolbar({ list, count, countRef }: PostListToolbarProps) {
  const nav = useNavigator()
  const { query, page, searchText } = useStore(list, ({ query, page, searchText }) => ({ query, page, searchText }))
  const isCompact = useDisplay(({ width, textScale }) => width < 360 && textScale > 1.5)
  const isNewestFirst = query.sort === 'newest'
  const chips = chipsOf(query)

  async function openFilters() {
    const chosen = await showPostFilterSheet(nav, query)
    if (chosen) list.apply(chosen, { clearSearch: activeCount(chosen) === 0 })
  }

  return (
    <div>
      <ZSearchField
        hint="جست‌وجو در عنوان پست"
        value={searchText}
        onChanged={list.search}
        onCleared={() => list.apply({ title: '' }, { clearSearch: true })}
      />
      <div className="mt-3 flex items-center gap-2">
        <p ref={countRef} role="status" tabIndex={-1} className="me-auto shrink-0 text-body-small">
          {count !== null && `${toPersianDigits(count)} پست`}
          {count !== null && page > 1 && <span className="sr-only">{toPersianDigits(`، صفحهٔ ${page}`)}</span>}
        </p>
        <ZToolbarButton
          label={SORT_LABELS[query.sort]}
          topic="مرتب‌سازی"
          icon={isNewestFirst ? IconDown : IconUp}
          isCompact={isCompact}
          onPressed={() => list.apply({ sort: isNewestFirst ? 'oldest' : 'newest' })}
        />
        <ZToolbarButton label="فیلتر" count={activeCount(query)} isCompact={isCompact} onPressed={openFilters} />
      </div>
      <ZCollapse open={chips.length > 0} className="flex flex-wrap gap-x-2 pt-1">
        {chips.map(([label, removal]) => (
          <ZRemovableChip
            key={label}
            label={label}
            semanticLabel={`برداشتن فیلتر ${label}`}
            onRemove={() => list.apply(removal)}
          />
        ))}
      </ZCollapse>
    </div>
  )
}

function chipsOf({ filter, day, sort }: PostListQuery) {
  const chips: [label: string, removal: Partial<PostListQuery>][] = []
  if (filter !== 'all') chips.push([FILTER_LABELS[filter], { filter: 'all' }])
  if (day) chips.push([`روز ${formatJalaliLong(fromJalali(day))}`, { day: null }])
  if (sort !== 'newest') chips.push([SORT_LABELS[sort], { sort: 'newest' }])
  return chips
}
