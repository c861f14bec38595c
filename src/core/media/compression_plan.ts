import type { JpegSettings } from '~/platform/media/images'

/** Each is three quarters of the one before. */
const LONG_SIDES = [2400, 1800, 1350, 1013, 760]
const QUALITIES = [88, 80, 70]

/** The sizes and qualities to try, best first. A picture is never enlarged. */
export function compressionPlan(width: number, height: number): JpegSettings[] {
  return LONG_SIDES.flatMap(longSide => {
    const scale = Math.min(1, longSide / Math.max(width, height))
    const scaled = (side: number) => Math.max(1, Math.round(side * scale))
    return QUALITIES.map(quality => ({ width: scaled(width), height: scaled(height), quality }))
  })
}
