import { useDisplay } from '~/platform/device/display'

const LARGE_TEXT_SCALE = 1.5
const NARROW_BELOW_PX = 300

/** Badges then stand under their texts, which need the whole row. */
export function useIsLargeText(): boolean {
  return useDisplay(({ textScale }) => textScale >= LARGE_TEXT_SCALE)
}

/** Three labels no longer fit side by side. */
export function useStacksOptions(): boolean {
  return useDisplay(({ textScale, width }) => textScale >= LARGE_TEXT_SCALE || width / textScale < NARROW_BELOW_PX)
}
