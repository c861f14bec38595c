import { useDisplay } from '~/platform/device/display'

export const LARGE_TEXT_SCALE = 1.5

/** Badges and links then stand under their texts, which need the whole row. */
export function useIsLargeText(): boolean {
  return useDisplay(({ textScale }) => textScale >= LARGE_TEXT_SCALE)
}
