import { useState } from 'react'
import { ZFilterActions } from '~/design_system/buttons/z_filter_actions'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZChipGroup } from '~/design_system/choices/z_chip_group'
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
    <ZChipGroup title={title}>
      {[...options].map(([value, label]) => (
        <ZChip
          key={value}
          label={label}
          selected={value === chosen[key]}
          onSelected={() => setChosen({ ...chosen, [key]: value })}
        />
      ))}
    </ZChipGroup>
  )

  return (
    <div className="flex flex-col gap-4 px-5 pb-4">
      {group('نوع مخاطب', 'crm_type', CRM_FILTERS)}
      {group('دسته‌بندی ملک', 'property_category', CATEGORY_FILTERS)}
      <ZFilterActions
        applyLabel="نمایش نتایج"
        onApply={() => onApply(chosen)}
        onClear={chosen.crm_type || chosen.property_category ? () => onApply(NO_GROUPS) : null}
      />
    </div>
  )
}
