import { ZTextField, type ZTextFieldProps } from '~/design_system/fields/z_text_field'
import type { StepProps } from './step_props'

export function ToneStep({ wizard, state }: StepProps) {
  return <NeverSayField value={state.neverSay} onChanged={neverSay => wizard.choose({ neverSay })} />
}

export function NeverSayField(field: Pick<ZTextFieldProps, 'value' | 'onChanged' | 'errorText' | 'enabled'>) {
  return (
    <ZTextField
      {...field}
      kind="multiline"
      label="فهرست «هرگز نگو»"
      hint="پیش‌بینی قطعی قیمت، موضوعات سیاسی، نام رقبا"
      supportingText="با ویرگول یا خط تازه جدا کنید. این فهرست از هر تنظیم دیگری بالاتر است و محتوا هرگز سراغشان نمی‌رود."
    />
  )
}
