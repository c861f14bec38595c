import { countCodePoints } from '~/core/utils/characters'
import { isHexColor } from '~/core/utils/hex_color'
import {
  type CoverDesign,
  type CoverStroke,
  type CoverText,
  MAX_STROKE_POINTS,
  MAX_TEXT_CODE_POINTS,
  MAX_TEXT_SIZE,
  MAX_TEXTS,
  MAX_ZOOM,
  MIN_TEXT_SIZE,
} from './cover_model'

const TEXT_COLOR_MESSAGE = 'رنگ متن کاور معتبر نیست.'

const isWithin = (value: number, min: number, max: number) => value >= min && value <= max
const isFraction = (value: number) => isWithin(value, 0, 1)
const isColorOrOff = (color: string) => color === '' || isHexColor(color)

/** The first reason why the design may not be rendered. */
export function coverProblem({ crop, texts, strokes }: CoverDesign): string | null {
  if (!isWithin(crop.zoom, 1, MAX_ZOOM)) return 'بزرگ‌نمایی کاور باید بین ۱ تا ۳ باشد.'
  if (texts.length > MAX_TEXTS) return 'هر کاور حداکثر ۸ متن دارد.'
  return [...texts.map(textProblem), ...strokes.map(strokeProblem)].find(Boolean) ?? null
}

function textProblem(layer: CoverText): string | null {
  const { opacity, shadowBlur, shadowDistance, outlineWidth, boxRadius, boxBorderWidth, glow } = layer
  if (!layer.text.trim()) return 'متن کاور نباید خالی باشد.'
  if (countCodePoints(layer.text) > MAX_TEXT_CODE_POINTS) return 'هر متن کاور حداکثر ۱۲۰ نویسه است.'
  if (!isWithin(layer.sizePercent, MIN_TEXT_SIZE, MAX_TEXT_SIZE))
    return 'اندازهٔ متن کاور باید بین ۳ تا ۲۰ درصد عرض باشد.'
  if (!isFraction(layer.x) || !isFraction(layer.y)) return 'مکان متن کاور باید داخل تصویر باشد.'
  if (!isHexColor(layer.color) || !isHexColor(layer.backgroundColor) || !isColorOrOff(layer.outlineColor))
    return TEXT_COLOR_MESSAGE
  if (!isFraction(layer.backgroundOpacity)) return 'شفافیت پس‌زمینهٔ متن کاور باید بین ۰ تا ۱ باشد.'
  if (![opacity, shadowBlur, shadowDistance, outlineWidth, boxRadius, boxBorderWidth, glow].every(isFraction))
    return 'یکی از تنظیمات سبک متن کاور از بازه بیرون است.'
  if (!isHexColor(layer.shadowColor) || !isColorOrOff(layer.gradientTo) || !isColorOrOff(layer.boxBorderColor))
    return TEXT_COLOR_MESSAGE
  return null
}

function strokeProblem({ color, widthPercent, opacity, points }: CoverStroke): string | null {
  if (!isHexColor(color)) return 'رنگ نقاشی کاور معتبر نیست.'
  if (!isWithin(widthPercent, 0.2, 12)) return 'ضخامت قلم کاور باید بین ۰٫۲ تا ۱۲ درصد عرض باشد.'
  if (!isFraction(opacity)) return 'شفافیت قلم کاور باید بین ۰ تا ۱ باشد.'
  if (!isWithin(points.length, 1, MAX_STROKE_POINTS)) return 'نقاشی کاور معتبر نیست.'
  return null
}
