import { countCodePoints } from '~/core/utils/characters'
import { normalizeDigits } from '~/core/utils/number'
import type { Hotspot, Scene, TourDraft } from './tour_document'
import { tourPhoto } from './tour_photo'
import { tourInteriorLabels, tourSpaceLabels } from './tour_spaces'

export const MAX_SCENES = 40
export const MAX_HOTSPOTS = 12
export const MAX_LENGTH = { title: 120, contactName: 80, sceneTitle: 60, hotspotLabel: 40 }
export const ANGLE_RANGES = { h_fov: [60, 360], start_yaw: [-180, 180] } as const
export type AngleKey = keyof typeof ANGLE_RANGES

/** Null when the draft may be saved, else the message of the first rule that it breaks. */
export function validateTour({ title, contactName, contactPhone, start, scenes }: TourDraft): string | null {
  if (!title.trim() || isLonger(title, MAX_LENGTH.title)) return 'عنوان تور الزامی است و حداکثر ۱۲۰ نویسه دارد.'
  if (isLonger(contactName, MAX_LENGTH.contactName)) return 'نام مشاور حداکثر ۸۰ نویسه است.'
  if (!/^(\d{8,11})?$/.test(normalizeDigits(contactPhone.trim()))) return 'شماره تماس باید ۸ تا ۱۱ رقم باشد.'
  if (scenes.length === 0 || scenes.length > MAX_SCENES) return 'بین ۱ تا ۴۰ عکس برای تور انتخاب کنید.'
  const ids = new Set(scenes.map(({ id }) => id).filter(id => /^[a-z0-9_-]{1,24}$/.test(id)))
  if (ids.size < scenes.length) return 'شناسهٔ عکس‌ها معتبر نیست.'
  if (start && !ids.has(start)) return 'عکس شروع در تور نیست.'
  for (const scene of scenes) {
    const problem = sceneProblem(scene, ids)
    if (problem) return problem
  }
  return scenes.some(({ label = '' }) => tourInteriorLabels.has(label)) ? null : 'حداقل یک عکس از داخل ملک لازم است.'
}

function sceneProblem(scene: Scene, ids: ReadonlySet<string>) {
  const { photo_url = '', label = '', title = '', h_fov = 0, hotspots = [] } = scene
  if (!tourPhoto(photo_url)) return 'فقط عکس آپلودشدهٔ معتبر قابل استفاده است.'
  if (!tourSpaceLabels.has(label)) return 'نوع فضای هر عکس را انتخاب کنید.'
  if (isLonger(title, MAX_LENGTH.sceneTitle)) return 'عنوان هر عکس حداکثر ۶۰ نویسه است.'
  if (hasFraction(h_fov)) return 'پوشش افقی پانوراما باید عدد صحیح از ۶۰ تا ۳۶۰ درجه باشد.'
  if (!hasSoundAngles(scene)) return 'مشخصات عکس یا پانوراما معتبر نیست.'
  if (hotspots.length > MAX_HOTSPOTS) return 'هر عکس حداکثر ۱۲ نقطهٔ حرکت دارد.'
  const isSound = ({ to = '', label = '', ...point }: Hotspot) =>
    isOnPhoto(point) && ids.has(to) && to !== scene.id && !isLonger(label, MAX_LENGTH.hotspotLabel)
  if (hotspots.every(isSound)) return null
  return 'نقطهٔ حرکت باید روی عکس و به صحنهٔ دیگری از همین تور باشد (برچسب حداکثر ۴۰ نویسه).'
}

function hasSoundAngles({ kind, h_fov = 0, start_yaw = 0 }: Scene) {
  if (kind === 'photo') return h_fov === 0 && start_yaw === 0
  return kind === 'panorama' && isWithin(h_fov, ANGLE_RANGES.h_fov) && isWithin(start_yaw, ANGLE_RANGES.start_yaw)
}

export const isOnPhoto = ({ x, y }: Hotspot): boolean => isWithin(x, [0, 1]) && isWithin(y, [0, 1])
export const hasFraction = (value: number): boolean => Number.isFinite(value) && !Number.isInteger(value)

export function isWithin(value: number | undefined, [min, max]: readonly [number, number]): boolean {
  return value !== undefined && value >= min && value <= max
}

const isLonger = (text: string, limit: number) => countCodePoints(text.trim()) > limit
