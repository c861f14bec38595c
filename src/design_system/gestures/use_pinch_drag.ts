import { type MouseEvent, type PointerEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { type PinchDragHandlers, PinchDragTouch } from './pinch_drag'

/**
 * Taps, drags and pinches on an area: spread the result on it and give it the classes `touch-none select-none`.
 * The newest handlers are called, and nothing is drawn again. A child keeps a finger for itself by stopping its
 * `pointerdown`. Move what is inside the area, not the area.
 */
export function usePinchDrag(handlers: PinchDragHandlers, { enabled = true } = {}) {
  const newest = useRef(handlers)
  const touch = useRef<PinchDragTouch>(undefined)
  useLayoutEffect(() => {
    newest.current = handlers
  })
  useEffect(() => (enabled ? () => touch.current?.cancel() : undefined), [enabled])

  return {
    onPointerDown({ nativeEvent, currentTarget, button, isPrimary }: PointerEvent) {
      if (!enabled || button !== 0) return
      // A first finger while one is thought to be down: its lift never came.
      if (isPrimary) touch.current?.cancel()
      if (touch.current && !touch.current.isOver) touch.current.land(nativeEvent)
      else touch.current = new PinchDragTouch(currentTarget, nativeEvent, () => newest.current)
    },
    // A long press would open the browser's menu, and a mouse would drag a picture away: both cancel the touch.
    onContextMenu: preventDefault,
    onDragStart: preventDefault,
  }
}

const preventDefault = (event: MouseEvent) => event.preventDefault()
