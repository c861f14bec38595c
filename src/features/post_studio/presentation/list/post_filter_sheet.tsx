import { useState } from 'react'
import { formatJalaliLong } from '~/core/utils/date_time'
import { fromJalali } from '~/core/utils/jalali_calendar'
import { ZRadioRow } from '~/design_system/choices/z_radio_row'
import { ZPickerField } from '~/design_system/fields/z_picker_field'
import { ZFilterForm } from '~/design_system/overlays/z_filter_form'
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
    <ZFilterForm applyLabel="نمایش پست‌ها" onApply={() => onChosen(draft)} onClear={() => onChosen(DEFAULT_QUERY)}>
      <Choice title="وضعیت پست" labels={FILTER_LABELS} value={draft.filter} onChanged={filter => change({ filter })} />
      <ZPickerField
        label="روز انتشار"
        leading={IconCalendar}
        value={draft.day && formatJalaliLong(fromJalali(draft.day))}
        placeholder="همه روزها"
        onTap={pickDay}
        onClear={() => change({ day: null })}
      />
      <Choice title="مرتب‌سازی" labels={SORT_LABELS} value={draft.sort} onChanged={sort => change({ sort })} />
    </ZFilterForm>
  )
}

interface ChoiceProps<T extends string> {
  title: string
  labels: Record<T, string>
  value: T
  onChanged: (value: T) => void
}

function Choice<T extends string>({ title, labels, value, onChanged }: ChoiceProps<T>) {
  return (
    <div role="radiogroup" aria-label={title}>
      <h3 className="mb-2 text-title-small">{title}</h3>
      {(Object.keys(labels) as T[]).map(key => (
        <ZRadioRow key={key} label={labels[key]} selected={key === value} onTap={() => onChanged(key)} />
      ))}
    </div>
  )
}
