import type { FilingFilters } from '../../domain/filing_filters'

/** The choices of the filter sheet, in the order in which it offers them. */
export const FILTER_LABELS = {
  transactionType: { '': 'همه', sale: 'فروش', rent: 'رهن و اجاره' },
  personal: { all: 'همه', guaranteed: 'تضمین زولِوان', probable: 'احتمالاً شخصی' },
  reviewed: { '': 'همه', unreviewed: 'بررسی نشده', reviewed: 'بررسی شده' },
} satisfies { [Key in 'transactionType' | 'personal' | 'reviewed']: Record<FilingFilters[Key], string> }

/** The label of each filter of the sheet, as it is now set. */
export function filterLabels({ transactionType, personal, reviewed }: FilingFilters) {
  return [
    ['transactionType', FILTER_LABELS.transactionType[transactionType]],
    ['personal', FILTER_LABELS.personal[personal]],
    ['reviewed', FILTER_LABELS.reviewed[reviewed]],
    ['favorite', 'علاقه‌مندی‌ها'],
  ] as const
}
