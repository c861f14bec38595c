import * as json from '../network/json'

/** The styles of the "furniture" tool, in the order in which they are offered. */
export const DECOR_STYLES = [
  { value: 'modern', label: 'مدرن' },
  { value: 'minimal', label: 'مینیمال' },
  { value: 'classic', label: 'کلاسیک' },
] as const

export type DecorStyle = (typeof DECOR_STYLES)[number]['value']
export const DecorStyle: json.Codec<DecorStyle> = json.oneOf(
  DECOR_STYLES.map(({ value }) => value),
  'modern',
)
