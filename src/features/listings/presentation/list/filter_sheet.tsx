import { useState } from 'react'
import { ZChipChoice } from '~/design_system/choices/z_chip_choice'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { ZFilterForm } from '~/design_system/overlays/z_filter_form'
import {
  boundsOfDeal,
  filterCount,
  LISTING_BOUNDS,
  type ListingBound,
  type ListingFilters,
} from '../../domain/listing_filter'
import { listingCategories, listingDeals } from '../../domain/listing_vocabulary'

const CATEGORIES = new Map([['all', 'همه'], ...listingCategories])
const DEALS = new Map([['all', 'همه'], ...listingDeals])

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

  /** The bounds that the deal type hides are kept too. */
  function apply() {
    onApply({ ...working, ...Object.fromEntries(LISTING_BOUNDS.map(key => [key, working[key]?.trim() ?? ''])) })
  }

  return (
    <ZFilterForm applyLabel="اعمال فیلتر" onApply={apply} onClear={filterCount(working) > 0 ? () => onApply({}) : null}>
      <ZChipChoice
        title="دسته‌بندی"
        options={CATEGORIES}
        value={working.category ?? 'all'}
        onChanged={setter('category')}
      />
      <ZChipChoice
        title="نوع معامله"
        options={DEALS}
        value={working.deal_type ?? 'all'}
        onChanged={setter('deal_type')}
      />
      <div className="grid grid-cols-[repeat(auto-fit,minmax(max(9.5rem,40%),1fr))] items-end gap-x-3 gap-y-4">
        {boundsOfDeal(working.deal_type).map(key => (
          <ZTextField
            key={key}
            kind="numeric"
            label={`${BOUND_LABELS[key]} (تومان)`}
            value={working[key] ?? ''}
            onChanged={setter(key)}
          />
        ))}
      </div>
    </ZFilterForm>
  )
}
