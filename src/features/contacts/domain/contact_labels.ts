import type { StatusMeta } from '~/core/statics/status_meta'
import type { CrmType } from './contact_models'

export const CRM_TAGS: Record<CrmType, StatusMeta> = {
  pastClient: { label: 'مشتری قبلی', tone: 'success' },
  potentialBuyer: { label: 'خریدار بالقوه', tone: 'brand' },
  owner: { label: 'مالک', tone: 'warning' },
  colleague: { label: 'همکار', tone: 'info' },
  unknown: { label: 'تعیین‌نشده', tone: 'neutral' },
}

/** The types, in the order of their chips. */
export const CRM_TYPES = Object.keys(CRM_TAGS) as CrmType[]

export const PROPERTY_CATEGORIES: ReadonlyMap<string, string> = new Map([
  ['residential_rent', 'رهن و اجاره مسکونی'],
  ['residential_sale', 'خرید و فروش مسکونی'],
  ['commercial_sale', 'خرید و فروش تجاری'],
  ['commercial_rent', 'رهن و اجاره تجاری'],
  ['construction', 'مشارکت در ساخت'],
])

export const categoryLabel = (key: string): string => PROPERTY_CATEGORIES.get(key) ?? key

export const categoryList = (keys: readonly string[]): string => keys.map(categoryLabel).join('، ')
