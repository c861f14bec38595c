import { BASE_STYLE, type CoverTextStyle } from './cover_model'

export interface CoverTextPreset {
  readonly id: string
  readonly label: string
  readonly style: CoverTextStyle
}

function preset(id: string, label: string, change: Partial<CoverTextStyle>): CoverTextPreset {
  return { id, label, style: { ...BASE_STYLE, ...change } }
}

export const coverTextPresets: readonly CoverTextPreset[] = [
  preset('modern', 'مدرن', { shadow: true, shadowBlur: 0.8, shadowDistance: 0.1, shadowAngle: 90 }),
  preset('label-white', 'لیبل سفید', {
    color: '#0F172A',
    backgroundColor: '#FFFFFF',
    backgroundOpacity: 0.96,
    boxRadius: 0.22,
    boxPerLine: true,
  }),
  preset('label-black', 'لیبل مشکی', {
    backgroundColor: '#000000',
    backgroundOpacity: 0.85,
    boxRadius: 0.22,
    boxPerLine: true,
  }),
  preset('marker', 'ماژیک زرد', {
    color: '#111827',
    backgroundColor: '#FACC15',
    backgroundOpacity: 1,
    boxRadius: 0.12,
    boxPerLine: true,
  }),
  preset('sticker', 'استیکر', {
    color: '#111827',
    outlineColor: '#FFFFFF',
    outlineWidth: 0.3,
    shadow: true,
    shadowBlur: 0.5,
    shadowDistance: 0.1,
    shadowAngle: 90,
  }),
  preset('brand', 'آبی برند', { backgroundColor: '#2979FF', backgroundOpacity: 1, boxRadius: 0.25, boxPerLine: true }),
  preset('sale', 'فروش ویژه', { backgroundColor: '#E11D48', backgroundOpacity: 1, boxRadius: 0.15, boxPerLine: true }),
  preset('neon', 'نئون', { color: '#FF4FD8', glow: 1 }),
  preset('luxury', 'لوکس', {
    font: 'naskh',
    color: '#FFF1B8',
    gradientTo: '#B8860B',
    outlineColor: '#2B1B05',
    outlineWidth: 0.05,
    shadow: true,
    shadowBlur: 0.4,
    shadowDistance: 0.06,
    shadowAngle: 90,
  }),
  preset('glass', 'شیشه‌ای', {
    backgroundColor: '#FFFFFF',
    backgroundOpacity: 0.22,
    boxRadius: 0.4,
    boxBorderColor: '#FFFFFF',
    boxBorderWidth: 0.025,
    shadow: true,
    shadowBlur: 0.6,
    shadowDistance: 0.08,
    shadowAngle: 90,
  }),
  preset('poster', 'پوستر', {
    color: '#FDE047',
    outlineColor: '#7C2D12',
    outlineWidth: 0.1,
    shadow: true,
    shadowColor: '#7C2D12',
    shadowBlur: 0,
    shadowDistance: 0.09,
    shadowAngle: 45,
  }),
  preset('outline', 'دورخط', { outlineColor: '#000000', outlineWidth: 0.2 }),
]
