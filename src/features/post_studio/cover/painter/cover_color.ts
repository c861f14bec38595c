import { isHexColor } from '~/core/utils/hex_color'
import { clamp } from '~/core/utils/number'

/** Black for a text that is no colour: a canvas would silently keep the colour that it had before. */
export function coverColor(text: string, opacity = 1): string {
  const alpha = Math.round(clamp(opacity, 0, 1) * 255)
  return (isHexColor(text) ? text : '#000000') + alpha.toString(16).padStart(2, '0')
}
