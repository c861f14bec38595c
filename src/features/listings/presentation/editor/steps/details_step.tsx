import { listingStatuses, listingStatusLabel } from '../../../domain/listing_status'
import { listingCategories, listingDeal, listingPropertyTypes } from '../../../domain/listing_vocabulary'
import { useEditorValue } from '../use_editor'
import { SelectField, TextField } from './editor_fields'

export function DetailsStep() {
  const category = useEditorValue(({ form }) => form.value('category'))
  const deal = listingDeal(category)
  const statuses = new Map(listingStatuses(deal).map(status => [status, listingStatusLabel(status, deal)]))
  return (
    <>
      <TextField field="title" label="عنوان فایل" isRequired />
      <SelectField field="category" label="دسته‌بندی" isRequired options={listingCategories} />
      <SelectField field="property_type" label="نوع ملک" isRequired options={listingPropertyTypes.get(category)} />
      <SelectField field="status" label="وضعیت" isRequired options={statuses} />
      <TextField
        field="seller_phone"
        label="شماره فروشنده"
        kind="phone"
        supportingText="اختیاری؛ فقط برای مدیریت این فایل"
      />
      <TextField field="tracking_code" label="کد رهگیری" />
      <TextField field="description" label="توضیحات" kind="multiline" />
    </>
  )
}
