import { faNumber } from '~/core/utils/number'
import type { AreaItem, City, FilingArea } from './filing_models'

export const areaKey = ({ cityId, neighborhoodId }: AreaItem): string => `${cityId}/${neighborhoodId}`

export function hasArea(areas: readonly AreaItem[], area: AreaItem): boolean {
  return areas.some(other => areaKey(other) === areaKey(area))
}

export function sameAreas(selected: readonly AreaItem[], other: readonly AreaItem[]): boolean {
  return selected.length === other.length && other.every(area => hasArea(selected, area))
}

export function toggleArea(selected: readonly AreaItem[], area: AreaItem, limit: number): readonly AreaItem[] {
  if (hasArea(selected, area)) return selected.filter(other => areaKey(other) !== areaKey(area))
  return selected.length >= limit ? selected : [...selected, area]
}

/** What is wrong with a selection, or null. */
export function validateAreas(areas: readonly AreaItem[], limit: number): string | null {
  for (const { cityId, neighborhoodId } of areas) {
    if (!cityId) return 'شهر را انتخاب کنید'
    if (!neighborhoodId) return 'محله را انتخاب کنید'
  }
  if (areas.length === 0) return 'حداقل یک محله را انتخاب کنید'
  if (areas.length > limit) return `حداکثر ${faNumber(limit)} محله را می‌توانید انتخاب کنید`
  if (new Set(areas.map(areaKey)).size < areas.length) return 'محله تکراری انتخاب شده است'
  return null
}

/** Returns how the picker starts. At the limit, areas change only by request, and it starts from a pending request. */
export function pickerStart({ areas, max, unlimited, pending }: FilingArea) {
  const full = !unlimited && areas.length >= max
  return { initial: full && pending ? pending.areas : areas, full, unlimited }
}

export function neighborhoodName(cities: readonly City[], { cityId, neighborhoodId }: AreaItem): string {
  const city = cities.find(({ id }) => id === cityId)
  return city?.neighborhoods.find(({ id }) => id === neighborhoodId)?.name ?? neighborhoodId
}

/** The name of an area, or of an ad's neighbourhood; with its city where the catalogue has several. */
export function neighborhoodLabel(cities: readonly City[], area: AreaItem): string {
  const city = cities.find(({ id }) => id === area.cityId)
  const name = neighborhoodName(cities, area)
  return city && cities.length > 1 ? `${city.name} · ${name}` : name
}
