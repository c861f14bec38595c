import { useState } from 'react'
import { ZSelect } from '~/design_system/fields/z_select'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { ZFilterForm } from '~/design_system/overlays/z_filter_form'
import { boundsOfDeal, LISTING_BOUNDS, type ListingBound, type ListingFilters } from '../../domain/listing_filter'
import { listingCategories, listingDeals, optionsOf } from '../../domain/listing_vocabulary'

const CATEGORIES = optionsOf(new Map([['all', 'همه دسته‌ها'], ...listingCategories]))
const DEALS = optionsOf(new Map([['all', 'همه معامله‌ها'], ...listingDeals]))

const BOUND_LABELS: Record<ListingBound, string> = {
  min_price: 'حداقل قیمت',
  max_price: 'حداکثر قیمت',
  min_deposit: 'حداقل ودیعه',
  max_deposit: 'حداکثر ودیعه',
  min_monthly_rent: 'حداقل اجاره ماهانه',
  max_monthly_rent: 'حداکثر اجاره ماهانه',
}

interface FilterSheetProps {
  filters: ListingFilters
  onApply: (filters: ListingFilters) => void
}

export function FilterSheet({ filters, onApply }: FilterSheetProps) {
  const [working, setWorking] = useState(filters)
  const setter = (key: keyof ListingFilters) => (text: string) => setWorking(old => ({ ...old, [key]: text }))

  /** Applies all filters, also the price bounds that the deal type hides. */
  function apply() {
    onApply({ ...working, ...Object.fromEntries(LISTING_BOUNDS.map(key => [key, working[key]?.trim() ?? ''])) })
  }

  return (
    <ZFilterForm applyLabel="اعمال فیلتر" onApply={apply} onClear={() => onApply({})}>
      <ZSelect label="دسته‌بندی" options={CATEGORIES} value={working.category ?? 'all'} onChanged={setter('category')} />
      <ZSelect label="نوع معامله" options={DEALS} value={working.deal_type ?? 'all'} onChanged={setter('deal_type')} />
      {boundsOfDeal(working.deal_type).map(key => (
        <ZTextField
          key={key}
          kind="numeric"
          label={`${BOUND_LABELS[key]} (تومان)`}
          value={working[key] ?? ''}
          onChanged={setter(key)}
        />
      ))}
    </ZFilterForm>
  )
}
