import { useState } from 'react'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { cx } from '~/design_system/cx'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { ZSheetHandle, ZSheetHeader } from '~/design_system/overlays/z_sheet'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import IconCheck from '~icons/ic/round-check'
import IconSearch from '~icons/ic/round-search'
import IconSearchOff from '~icons/ic/round-search-off'
import type { Vocabulary } from '../../../domain/listing_vocabulary'
import { locationMatches } from '../../../domain/location_order'

interface OptionPickerProps {
  title: string
  options: Vocabulary
  selected: string
  onPicked: (key: string) => void
}

/** The content of a sheet: a list of places with a search. */
export function OptionPicker({ title, options, selected, onPicked }: OptionPickerProps) {
  const [search, setSearch] = useState('')
  const matches = [...options].filter(([, label]) => locationMatches(label, search))
  return (
    <div className="flex h-[80dvh] min-h-0 flex-col">
      <ZSheetHandle />
      <ZSheetHeader title={title} />
      <ZTextField
        value={search}
        onChanged={setSearch}
        hint="جست‌وجو"
        prefixIcon={IconSearch}
        textInputAction="search"
        className="mx-5 mb-3"
      />
      <div className="scroller flex-1 pb-4">
        {matches.length === 0 && <ZEmptyState icon={IconSearchOff} title="موردی پیدا نشد" />}
        <ul className="divide-y px-5">
          {matches.map(([key, label]) => (
            <li key={key}>
              <ZPressable
                onTap={() => onPicked(key)}
                pressedScale={1}
                aria-current={key === selected}
                className={cx(
                  '-mx-5 flex min-h-13 w-[calc(100%+40px)] items-center justify-between gap-3 px-5 text-start text-body-large -outline-offset-2 data-pressed:bg-foreground/6',
                  key === selected && 'font-bold text-primary',
                )}
              >
                {label}
                {key === selected && <IconCheck />}
              </ZPressable>
            </li>
          ))}
        </ul>
      </div>
    </div>
  )
}
