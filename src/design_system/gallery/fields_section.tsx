import { useRef, useState } from 'react'
import IconCalendar from '~icons/ic/round-calendar-today'
import IconArrow from '~icons/ic/round-keyboard-arrow-down'
import { ZButton } from '../buttons/z_button'
import { ZForm, type ZFormHandle } from '../fields/z_form'
import { ZOtpField } from '../fields/z_otp_field'
import { ZPickerField } from '../fields/z_picker_field'
import { ZSelect } from '../fields/z_select'
import { ZTextField, type ZTextFieldProps } from '../fields/z_text_field'

const DEALS = [
  { value: 'sale', label: 'فروش' },
  { value: 'rent', label: 'رهن و اجاره' },
]
const DAY = '۱۲ مهر ۱۴۰۵'

function Field({ initial = '', ...props }: Omit<ZTextFieldProps, 'value'> & { initial?: string }) {
  const [value, setValue] = useState(initial)
  return <ZTextField {...props} value={value} onChanged={setValue} />
}

export function Section() {
  const form = useRef<ZFormHandle>(null)
  const [code, setCode] = useState('482')
  const [deal, setDeal] = useState('sale')
  const [day, setDay] = useState(DAY)
  return (
    <ZForm ref={form} className="flex flex-col gap-4">
      <Field
        label="عنوان"
        hint="آپارتمان ۱۲۰ متری"
        supportingText="در فهرست فایل‌ها دیده می‌شود."
        textInputAction="next"
        validator={text => (text ? null : 'عنوان را وارد کنید')}
      />
      <ZButton label="بررسی فرم" variant="outline" onPressed={() => form.current?.validate()} />
      <Field label="شماره موبایل" kind="phone" initial="0912" errorText="شماره موبایل معتبر نیست" />
      <Field label="متراژ" kind="number" hint="۱۲۰" labelTrailing={<span className="text-body-small">متر مربع</span>} />
      <Field label="قیمت" kind="numeric" initial="2,500,000" isGrouped />
      <Field label="رمز عبور" kind="password" initial="a-secret" />
      <Field label="ایمیل" kind="email" initial="agent@example.com" enabled={false} />
      <Field label="توضیحات" kind="multiline" hint="تا ۵۰۰ نویسه" maxLength={500} />
      <ZOtpField label="کد تأیید" length={6} value={code} onChanged={setCode} />
      <ZOtpField label="کد تأیید" length={6} value={code} onChanged={setCode} errorText="کد باید شش رقم باشد" />
      <ZSelect label="نوع معامله" value={deal} options={DEALS} onChanged={setDeal} />
      <ZSelect
        label="نوع معامله"
        value={null}
        options={DEALS}
        onChanged={setDeal}
        errorText="نوع معامله را انتخاب کنید"
      />
      <ZSelect label="نوع معامله" value={deal} options={DEALS} enabled={false} />
      <ZPickerField
        label="روز بازدید"
        value={day}
        leading={IconCalendar}
        trailing={IconArrow}
        onTap={() => setDay(DAY)}
        onClear={() => setDay('')}
      />
      <ZPickerField label="محله" value={null} trailing={IconArrow} />
    </ZForm>
  )
}
