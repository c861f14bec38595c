import { directionOf } from '~/core/utils/bidi'
import { toPersianDigits } from '~/core/utils/number'
import { ZCard } from '~/design_system/content/z_card'
import { ZNotice } from '~/design_system/states/z_notice'
import IconReview from '~icons/ic/outline-fact-check'
import IconReady from '~icons/ic/round-check-circle-outline'
import IconWarning from '~icons/ic/round-warning-amber'
import { listingStatusLabel } from '../../../domain/listing_status'
import { validateListingForm } from '../../../domain/listing_validation'
import { listingCategories, listingDeal } from '../../../domain/listing_vocabulary'
import { useEditorValue } from '../use_editor'
import { moneyText } from './money_text'

const NOTHING = '—'

export function ReviewCard() {
  const form = useEditorValue(editor => editor.form)
  const { title, category, price, monthly_rent: monthlyRent, neighborhood, status } = form.fields
  const deal = listingDeal(category)
  const money = (typed: string) => moneyText(typed) ?? 'وارد نشده'
  const isValid = Object.keys(validateListingForm(form)).length === 0
  return (
    <ZCard testId="review-card" className="mt-3">
      <h2 className="flex items-center gap-2 text-title-medium">
        <IconReview className="text-primary" />
        بازبینی فایل
      </h2>
      <dl className="mt-2 mb-3 divide-y">
        <ReviewRow label="عنوان" value={title.trim() || NOTHING} />
        <ReviewRow label="دسته‌بندی" value={listingCategories.get(category) ?? NOTHING} />
        <ReviewRow label={deal === 'rent' ? 'ودیعه' : 'قیمت'} value={money(price)} />
        {deal === 'rent' && monthlyRent !== '' && <ReviewRow label="اجارهٔ ماهانه" value={money(monthlyRent)} />}
        <ReviewRow label="محله" value={neighborhood.trim() || NOTHING} />
        <ReviewRow label="وضعیت" value={listingStatusLabel(status, deal)} />
        <ReviewRow label="رسانه" value={`${toPersianDigits(form.media.length)} رسانه`} />
      </dl>
      {isValid ? (
        <ZNotice tone="success" icon={IconReady} text="فایل آماده ثبت است." />
      ) : (
        <ZNotice tone="warning" icon={IconWarning} text="برای اطلاعات ناقص یا نامعتبر، به مرحله مربوط برگردید." />
      )}
    </ZCard>
  )
}

function ReviewRow({ label, value }: { label: string; value: string }) {
  return (
    <div className="flex items-baseline py-3">
      <dt className="w-22 shrink-0 text-body-small">{label}</dt>
      <dd className="min-w-0 flex-1 text-end text-title-small">
        <span dir={directionOf(value)}>{value}</span>
      </dd>
    </div>
  )
}
