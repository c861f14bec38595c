import { useState } from 'react'
import { formatJalaliLong } from '~/core/utils/date_time'
import { fromJalali } from '~/core/utils/jalali_calendar'
import { ZChipChoice } from '~/design_system/choices/z_chip_choice'
import { ZPickerField } from '~/design_system/fields/z_picker_field'
import { ZFilterForm } from '~/design_system/overlays/z_filter_form'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { showZJalaliDatePicker } from '~/design_system/pickers/z_pickers'
import type { Navigator } from '~/platform/navigation/navigator'
import { useNavigator } from '~/platform/navigation/page'
import IconCalendar from '~icons/ic/outline-calendar-month'
import { activeCount, DEFAULT_QUERY, FILTER_LABELS, type PostListQuery, SORT_LABELS } from '../../domain/post_list'

export function showPostFilterSheet(nav: Navigator, query: PostListQuery) {
  return showZSheet<PostListQuery>(nav, close => <FilterBody query={query} onChosen={close} />, {
    title: 'فیلتر پست‌ها',
  })
}

function FilterBody({ query, onChosen }: { query: PostListQuery; onChosen: (query: PostListQuery) => void }) {
  const nav = useNavigator()
  const [draft, setDraft] = useState(query)
  const change = (part: Partial<PostListQuery>) => setDraft(now => ({ ...now, ...part }))

  async function pickDay() {
    const day = await showZJalaliDatePicker(nav, draft.day)
    if (day) change({ day })
  }

  return (
    <ZFilterForm
      applyLabel="نمایش پست‌ها"
      onApply={() => onChosen(draft)}
      onClear={activeCount(draft) > 0 ? () => onChosen(DEFAULT_QUERY) : null}
    >
      <ZChipChoice
        title="وضعیت پست"
        options={optionsOf(FILTER_LABELS)}
        value={draft.filter}
        onChanged={filter => change({ filter })}
      />
      <ZPickerField
        label="روز انتشار"
        leading={IconCalendar}
        value={draft.day && formatJalaliLong(fromJalali(draft.day))}
        placeholder="همه روزها"
        onTap={pickDay}
        onClear={() => change({ day: null })}
      />
      <ZChipChoice
        title="مرتب‌سازی"
        options={optionsOf(SORT_LABELS)}
        value={draft.sort}
        onChanged={sort => change({ sort })}
      />
    </ZFilterForm>
  )
}

const optionsOf = <T extends string>(labels: Record<T, string>) => Object.entries(labels) as [T, string][]
