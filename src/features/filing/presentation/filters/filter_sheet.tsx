import { Fragment, type ReactNode } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZChipGroup } from '~/design_system/choices/z_chip_group'
import { ZSwitchRow } from '~/design_system/choices/z_switch'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { ZSheetBar } from '~/design_system/overlays/z_sheet_bar'
import type { ZIcon } from '~/design_system/z_icon'
import type { Navigator } from '~/platform/navigation/navigator'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconShield from '~icons/ic/outline-verified-user'
import IconHelp from '~icons/ic/round-help-outline'
import IconStar from '~icons/ic/round-star'
import IconStarOutline from '~icons/ic/round-star-outline'
import { NO_FILTERS } from '../../domain/filing_filters'
import { FilingChoiceChip } from '../controls/filing_choice_chip'
import { filingFeedProvider } from '../state/filing_feed_notifier'
import { filingFiltersProvider } from '../state/filing_providers'
import { activeFilters, FILTER_LABELS, type SheetFilter } from './filter_labels'

const ICONS: Record<string, ZIcon> = { guaranteed: IconShield, probable: IconHelp }

/** Every choice applies at once: the main button only closes the sheet. */
export function showFilterSheet(nav: Navigator, guaranteeAllowed: boolean) {
  return showZSheet(nav, close => <FilterSheetBody guaranteeAllowed={guaranteeAllowed} onClose={close} />, {
    title: 'فیلتر فایل‌ها',
  })
}

function FilterSheetBody({ guaranteeAllowed, onClose }: { guaranteeAllowed: boolean; onClose: () => void }) {
  const notifier = useContainer().read(filingFiltersProvider.notifier)
  const filters = useProvider(filingFiltersProvider)
  const total = useProvider(filingFeedProvider, feed => feed.value?.total)

  const chipsOf = (key: keyof typeof FILTER_LABELS, testName: string) =>
    Object.entries(FILTER_LABELS[key]).map(([value, label]) => (
      <FilingChoiceChip
        key={value}
        label={label}
        icon={ICONS[value]}
        selected={filters[key] === value}
        locked={value === 'guaranteed' && !guaranteeAllowed}
        onTap={() => notifier.patch({ [key]: value })}
        testId={`filter-${testName}-${value || 'all'}`}
      />
    ))
  const clear = () => notifier.patch({ ...NO_FILTERS, neighborhoodId: filters.neighborhoodId })

  const controls: Record<SheetFilter, ReactNode> = {
    transactionType: <ZChipGroup title="نوع معامله">{chipsOf('transactionType', 'transaction')}</ZChipGroup>,
    personal: (
      <ZChipGroup
        title="نوع فایل"
        hint={
          guaranteeAllowed
            ? '«احتمالاً شخصی» از نشانه‌های متن آگهی است و تأیید مالکیت نیست.'
            : 'فقط پلن اوج‌گیر به «تضمین زولِوان» دسترسی دارد. «احتمالاً شخصی» تأیید مالکیت نیست.'
        }
      >
        {chipsOf('personal', 'personal')}
      </ZChipGroup>
    ),
    reviewed: <ZChipGroup title="وضعیت بررسی من">{chipsOf('reviewed', 'reviewed')}</ZChipGroup>,
    favorite: (
      <ZSwitchRow
        title="فقط علاقه‌مندی‌ها"
        leading={
          filters.favorite ? (
            <IconStar className="size-6 text-warning-500" />
          ) : (
            <IconStarOutline className="size-6 text-muted-foreground" />
          )
        }
        value={filters.favorite}
        onChanged={favorite => notifier.patch({ favorite })}
      />
    ),
  }

  return (
    <>
      <div className="scroller flex flex-col gap-4 px-5 pb-4">
        {Object.entries(controls).map(([key, control]) => (
          <Fragment key={key}>{control}</Fragment>
        ))}
      </div>
      <ZSheetBar
        primary={
          <ZButton
            label={total === undefined ? 'نمایش فایل‌ها' : `نمایش ${toPersianDigits(total)} فایل`}
            onPressed={onClose}
          />
        }
        secondary={
          <ZButton label="پاک کردن" variant="outline" onPressed={activeFilters(filters).length > 0 ? clear : null} />
        }
      />
    </>
  )
}
