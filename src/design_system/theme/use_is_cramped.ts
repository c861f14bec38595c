import { useDisplay } from '~/platform/device/display'

/** Counted at the usual text size: a phone of 320 px has less from a text scale of 1.25 on. */
const MIN_ROOM_PX = 260

/** A narrow phone with larger text: a row then holds one thing less. */
export function useIsCramped(): boolean {
  return useDisplay(({ width, textScale }) => width / textScale < MIN_ROOM_PX)
}
