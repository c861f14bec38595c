export const STEP_LABELS = ['مشخصات', 'قیمت و امکانات', 'موقعیت', 'عکس و بازبینی']
export const LAST_STEP = STEP_LABELS.length - 1

const LATER_FIELDS = [
  ['price', 'monthly_rent', 'area', 'rooms', 'building_age', 'floor', 'deed_type', 'amenities'],
  ['province_id', 'city_id', 'neighborhood', 'address', 'address_precision'],
  ['media'],
]

/** The step that shows a field: the first for all others, also for those that only the server knows. */
export function fieldStep(key: string): number {
  return LATER_FIELDS.findIndex(keys => keys.includes(key)) + 1
}
