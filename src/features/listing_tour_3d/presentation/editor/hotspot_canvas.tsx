import { type PointerEvent, useRef, useState } from 'react'
import { useResolvedLink } from '~/core/media/use_resolved_link'
import { clamp, toPersianDigits } from '~/core/utils/number'
import { cx } from '~/design_system/cx'
import IconBroken from '~icons/ic/outline-broken-image'
import IconImage from '~icons/ic/outline-image'
import type { Hotspot, Scene } from '../../domain/tour_document'

export type Point = Required<Pick<Hotspot, 'x' | 'y'>>

interface HotspotCanvasProps {
  scene: Scene
  point: Point | null
  /** Null while no point can be placed. */
  onPoint: ((point: Point | null) => void) | null
}

/** The scene's photo at its own proportions, with its hotspots and the point that is being placed. */
export function HotspotCanvas({ scene, point, onPoint }: HotspotCanvasProps) {
  const url = useResolvedLink(scene.photo_url)
  const [photo, setPhoto] = useState<'loading' | 'shown' | 'failed'>(url ? 'loading' : 'failed')
  const pointBeforeTouch = useRef(point)

  function place({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) {
    if (photo !== 'shown') return
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    pointBeforeTouch.current = point
    onPoint?.({ x: clamp((clientX - left) / width, 0, 1), y: clamp((clientY - top) / height, 0, 1) })
  }

  const Placeholder = photo === 'failed' ? IconBroken : IconImage
  return (
    <div
      data-testid={`canvas-${scene.id}`}
      onPointerDown={place}
      // The touch has become a scroll, on the way down to the button.
      onPointerCancel={() => onPoint?.(pointBeforeTouch.current)}
      className={cx('relative select-none overflow-clip rounded-md bg-muted', onPoint && 'cursor-crosshair')}
    >
      {photo !== 'shown' && (
        <div className="grid h-40 place-items-center text-muted-foreground">
          <Placeholder className="size-8" />
        </div>
      )}
      <img
        src={url ?? undefined}
        alt="پیش‌نمایش عکس"
        decoding="async"
        draggable={false}
        hidden={photo !== 'shown'}
        onLoad={() => setPhoto('shown')}
        onError={() => setPhoto('failed')}
        className="w-full"
      />
      {scene.hotspots?.map((spot, index) => (
        <Marker key={index} at={spot} text={toPersianDigits(index + 1)} />
      ))}
      {point && <Marker at={point} text="+" />}
    </div>
  )
}

/** Centred on its point, but wholly inside the photo. */
function Marker({ at: { x = 0, y = 0 }, text }: { at: Hotspot; text: string }) {
  const offset = (part: number) => `clamp(0px, ${part * 100}% - 16px, 100% - 32px)`
  return (
    <span
      aria-hidden
      style={{ left: offset(x), top: offset(y) }}
      className="pointer-events-none absolute grid size-8 place-items-center rounded-full border-2 border-primary-foreground bg-primary text-label-large text-primary-foreground max-text-scale-130"
    >
      {text}
    </span>
  )
}
