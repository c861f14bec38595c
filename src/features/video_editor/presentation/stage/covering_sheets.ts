import { type RefObject, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { clamp } from '~/core/utils/number'
import { useNavigator } from '~/platform/navigation/page'
import { Store, useStore } from '~/platform/state/store'

const GAP_PX = 8
/** Under a keyboard or a sheet at full height, a stamp of a picture would help nobody. */
const MIN_SCALE = 0.5
const NO_SHEET = Number.POSITIVE_INFINITY

/** The open tool sheets. `top` is where the highest of them comes to rest. */
class CoveringSheets extends Store<{ readonly top: number }> {
  readonly #sheets = new Set<HTMLElement>()

  /** A `ref` for any element inside a sheet. */
  readonly watch = (inside: Element | null) => {
    const sheet = inside?.closest<HTMLElement>('[role=dialog]')
    if (!sheet?.parentElement) return
    const sizes = new ResizeObserver(() => this.#measure())
    for (const box of [sheet, sheet.parentElement]) sizes.observe(box)
    this.#sheets.add(sheet)
    return () => {
      sizes.disconnect()
      this.#sheets.delete(sheet)
      this.#measure()
    }
  }

  #measure() {
    // Not by its own box, which is still sliding in.
    const tops = [...this.#sheets].map(
      sheet => (sheet.parentElement?.getBoundingClientRect().bottom ?? 0) - sheet.offsetHeight,
    )
    this.set({ top: Math.min(...tops) })
  }
}

export const coveringSheets = new CoveringSheets({ top: NO_SHEET })

/**
 * Whether a tool sheet is open. Beside it the stage, undo, redo and play work on; a tap on anything else closes it.
 * One that slides out is open no more: the focus returns to its tool at once, which must not be off then.
 */
export function useIsBesideSheet(): boolean {
  const nav = useNavigator()
  return useSyncExternalStore(nav.subscribe, () => nav.top.kind === 'panel')
}

export function useIsUnderSheet(element: RefObject<HTMLElement | null>): boolean {
  const { top } = useStore(coveringSheets)
  const [isUnder, setUnder] = useState(false)
  useLayoutEffect(() => {
    // Measured only beside a sheet: at its opening, the editor would be laid out twice.
    setUnder(top !== NO_SHEET && top < (element.current?.getBoundingClientRect().bottom ?? 0))
  }, [element, top])
  return isUnder
}

/** Shrinks the stage until its frame stands above the sheets: captions and portraits lie where a sheet would cover. */
export function useClearOfSheets(stage: RefObject<HTMLElement | null>, aspect: number): void {
  const { top } = useStore(coveringSheets)
  useLayoutEffect(() => {
    const element = stage.current
    if (top === NO_SHEET) element?.style.removeProperty('scale')
    if (top === NO_SHEET || !element?.offsetHeight) return
    const { offsetWidth: width, offsetHeight: height } = element
    const frameBottom = (height + Math.min(height, width / aspect)) / 2
    const room = top - GAP_PX - element.getBoundingClientRect().top
    element.style.scale = `${clamp(room / frameBottom, MIN_SCALE, 1)}`
  }, [stage, top, aspect])
}
