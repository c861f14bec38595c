import { useState } from 'react'
import { formatJalaliLong } from '~/core/utils/date_time'
import { fromJalali } from '~/core/utils/jalali_calendar'
import { ZFilterActions } from '~/design_system/buttons/z_filter_actions'
import { ZRadioRow } from '~/design_system/choices/z_radio_row'
import { ZPickerField } from '~/design_system/fields/z_picker_field'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { showZJalaliDatePicker } from '~/design_system/pickers/z_pickers'
import type { Navigator } from '~/platform/navigation/navigator'
import { useNavigator } from '~/platform/navigation/page'
import IconCalendar from '~icons/ic/outline-calendar-month'
import { DEFAULT_QUERY, FILTER_LABELS, type PostListQuery, SORT_LABELS } from '../../domain/post_list'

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
    <div className="flex flex-col gap-4 px-5 pb-4">
      <Options title="وضعیت پست" labels={FILTER_LABELS} value={draft.filter} onChanged={filter => change({ filter })} />
      <ZPickerField
        label="روز انتشار"
        leading={IconCalendar}
        value={draft.day && formatJalaliLong(fromJalali(draft.day))}
        placeholder="همه روزها"
        onTap={pickDay}
        onClear={() => change({ day: null })}
      />
      <Options title="مرتب‌سازی" labels={SORT_LABELS} value={draft.sort} onChanged={sort => change({ sort })} />
      <ZFilterActions
        applyLabel="نمایش پست‌ها"
        onApply={() => onChosen(draft)}
        onClear={() => onChosen(DEFAULT_QUERY)}
      />
    </div>
  )
}

interface OptionsProps<T extends string> {
  title: string
  labels: Record<T, string>
  value: T
  onChanged: (value: T) => void
}

function Options<T extends string>({ title, labels, value, onChanged }: OptionsProps<T>) {
  return (
    <div role="radiogroup" aria-label={title}>
      <h3 className="mb-1 text-title-small">{title}</h3>
      {(Object.keys(labels) as T[]).map(option => (
        <ZRadioRow key={option} label={labels[option]} selected={option === value} onTap={() => onChanged(option)} />
      ))}
    </div>
  )
}
