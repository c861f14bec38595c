import { useState } from 'react'
import { formatJalaliDateTime, formatJalaliLong } from '~/core/utils/date_time'
import { fromJalali, type JalaliDate } from '~/core/utils/jalali_calendar'
import { timePickHistoryProvider } from '~/core/utils/time_pick_history'
import { useNavigator } from '~/platform/navigation/page'
import { useProvider } from '~/platform/providers/react'
import IconCalendar from '~icons/ic/round-calendar-today'
import IconSchedule from '~icons/ic/round-schedule'
import { ZPickerField } from '../fields/z_picker_field'
import { showZDateTimePicker } from '../pickers/z_date_time_picker'
import { showZJalaliDatePicker } from '../pickers/z_pickers'
import { ZTimeWheel } from '../pickers/z_time_wheel'

const DEFAULT_TIMES = [10, 12, 17].map(hour => ({ hour, minute: 0 }))

export function Section() {
  const nav = useNavigator()
  const history = useProvider(timePickHistoryProvider('gallery'))
  const [moment, setMoment] = useState<Date | null>(null)
  const [day, setDay] = useState<JalaliDate | null>(null)
  const [time, setTime] = useState({ hour: 23, minute: 58 })

  async function pickMoment() {
    const picked = await showZDateTimePicker(nav, {
      title: 'موعد پیگیری',
      prompt: 'روز پیگیری را انتخاب کنید',
      initial: moment,
      suggestions: history.suggestions(DEFAULT_TIMES),
    })
    if (!picked) return
    setMoment(picked)
    await history.record({ hour: picked.getHours(), minute: picked.getMinutes() })
  }

  return (
    <>
      <ZPickerField
        label="موعد پیگیری"
        leading={IconSchedule}
        value={moment && formatJalaliDateTime(moment)}
        onTap={pickMoment}
      />
      <ZPickerField
        label="روز"
        leading={IconCalendar}
        value={day && formatJalaliLong(fromJalali(day))}
        onTap={async () => setDay((await showZJalaliDatePicker(nav, day)) ?? day)}
      />
      <ZTimeWheel time={time} onChanged={setTime} />
    </>
  )
}
