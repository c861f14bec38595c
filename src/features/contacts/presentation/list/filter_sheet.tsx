import { useState } from 'react'
import { ZChipChoice } from '~/design_system/choices/z_chip_choice'
import { ZFilterForm } from '~/design_system/overlays/z_filter_form'
import { CRM_FILTERS, NO_GROUPS } from '../../domain/contact_filter'
import { PROPERTY_CATEGORIES } from '../../domain/contact_labels'

type Groups = typeof NO_GROUPS

const CATEGORY_FILTERS = new Map([['', 'همه'], ...PROPERTY_CATEGORIES])

export function FilterSheet({ initial, onApply }: { initial: Groups; onApply: (chosen: Groups) => void }) {
  const [chosen, setChosen] = useState(initial)
  const { crm_type, property_category } = chosen
  return (
    <ZFilterForm
      applyLabel="نمایش نتایج"
      onApply={() => onApply(chosen)}
      onClear={crm_type || property_category ? () => onApply(NO_GROUPS) : null}
    >
      <ZChipChoice
        title="نوع مخاطب"
        options={CRM_FILTERS}
        value={crm_type}
        onChanged={crm_type => setChosen({ ...chosen, crm_type })}
      />
      <ZChipChoice
        title="دسته‌بندی ملک"
        options={CATEGORY_FILTERS}
        value={property_category}
        onChanged={property_category => setChosen({ ...chosen, property_category })}
      />
    </ZFilterForm>
  )
}
