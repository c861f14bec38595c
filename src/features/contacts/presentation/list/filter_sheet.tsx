import { useState } from 'react'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZChip } from '~/design_system/choices/z_chip'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import { type ContactFilter, CRM_FILTERS, NO_GROUPS } from '../../domain/contact_filter'
import { PROPERTY_CATEGORIES } from '../../domain/contact_labels'

type Groups = typeof NO_GROUPS

const CATEGORY_FILTERS = new Map([['', 'همه'], ...PROPERTY_CATEGORIES])

export function showFilterSheet(nav: Navigator, { crm_type, property_category }: ContactFilter) {
  return showZSheet<Groups>(nav, close => <FilterSheet initial={{ crm_type, property_category }} onApply={close} />, {
    title: 'فیلتر مخاطبان',
  })
}

function FilterSheet({ initial, onApply }: { initial: Groups; onApply: (chosen: Groups) => void }) {
  const [chosen, setChosen] = useState(initial)

  const group = (title: string, key: keyof Groups, options: ReadonlyMap<string, string>) => (
    <fieldset className="mb-4 min-w-0">
      <legend className="mb-1 text-title-small">{title}</legend>
      <div className="flex flex-wrap gap-x-2">
        {[...options].map(([value, label]) => (
          <ZChip
            key={value}
            label={label}
            selected={value === chosen[key]}
            onSelected={() => setChosen({ ...chosen, [key]: value })}
          />
        ))}
      </div>
    </fieldset>
  )

  return (
    <div className="px-5 pb-4">
      {group('نوع مخاطب', 'crm_type', CRM_FILTERS)}
      {group('دسته‌بندی ملک', 'property_category', CATEGORY_FILTERS)}
      <ZButton label="نمایش نتایج" size="lg" expand testId="filter-apply" onPressed={() => onApply(chosen)} />
      <ZButton
        label="پاک کردن فیلترها"
        variant="ghost"
        expand
        className="mt-1"
        onPressed={chosen.crm_type || chosen.property_category ? () => onApply(NO_GROUPS) : null}
      />
    </div>
  )
}
