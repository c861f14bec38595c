import { ZButton } from '~/design_system/buttons/z_button'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { isEqual } from '~/platform/providers/graph'
import { useContainer, useProvider } from '~/platform/providers/react'
import IconFilterOff from '~icons/ic/outline-filter-alt-off'
import IconApartment from '~icons/ic/round-apartment'
import { NO_FILTERS } from '../../domain/filing_filters'
import { filingFiltersProvider, filingPrecisionProvider } from '../state/filing_providers'

export function EmptyList() {
  const container = useContainer()
  const filters = useProvider(filingFiltersProvider)
  const precision = useProvider(filingPrecisionProvider)
  const nothingFound =
    precision === 'low'
      ? 'هنوز فایل آماده و تازه‌ای در این محله‌ها و با این فیلتر وجود ندارد. فایل‌ها هر شب به‌روز می‌شوند.'
      : 'هنوز فایل شخصیِ آماده و تازه‌ای در این محله‌ها و با این فیلتر وجود ندارد. برای دیدن فایل بیشتر، دقت فایل‌ها را پایین‌تر بیاورید.'
  const clear = () => container.read(filingFiltersProvider.notifier).clear()
  return (
    <ZEmptyState
      icon={IconApartment}
      title={filters.favorite ? 'هنوز فایلی را علاقه‌مند نکرده‌اید' : 'فعلاً فایلی برای نمایش نیست'}
      message={filters.favorite ? 'روی ستارهٔ هر فایل بزنید تا برای دسترسی سریع‌تر در این فهرست بماند.' : nothingFound}
      action={
        !isEqual(filters, NO_FILTERS) && (
          <ZButton label="پاک کردن فیلترها" icon={IconFilterOff} variant="outline" onPressed={clear} />
        )
      }
      className="flex-1"
    />
  )
}
