import { type CSSProperties, type ReactNode, useEffect, useId, useRef } from 'react'
import { display } from '~/platform/device/display'
import { CYCLE_MS, keyLoaderFrame, type LayerStyle, SPARKLES } from './key_loader_frame'

const STEPS = 52
const [STILL_GLOW, STILL_KEY, ...STILL_SPARKLES] = keyLoaderFrame(0.5)

const disc = (radius: number) =>
  `M${60 - radius} 35a${radius} ${radius} 0 1 0 ${2 * radius} 0 ${radius} ${radius} 0 1 0 ${-2 * radius} 0Z`

function bar(left: number, top: number, right: number, bottom: number, radius: number): string {
  const corner = (x: number, y: number) => `A${radius} ${radius} 0 0 1 ${x} ${y}`
  return [
    `M${left + radius} ${top}H${right - radius}${corner(right, top + radius)}`,
    `V${bottom - radius}${corner(right - radius, bottom)}`,
    `H${left + radius}${corner(left, bottom - radius)}`,
    `V${top + radius}${corner(left + radius, top)}Z`,
  ].join('')
}

const KEY = [
  disc(23),
  disc(7),
  bar(54.5, 54, 65.5, 106, 3.5),
  bar(65, 66, 77, 73, 2.5),
  bar(65, 78, 81, 85, 2.5),
  bar(65, 90, 76, 97, 2.5),
].join('')

/** A swinging key over a message. Its layers only move and fade, so it keeps swinging while the app's scripts load. */
export function ZKeyLoader({ message, size }: { message: string; size: number }) {
  const id = useId()
  const painting = useRef<HTMLDivElement>(null)
  useEffect(() => {
    if (display.reduceMotion()) return
    const frames = Array.from({ length: STEPS + 1 }, (_, step) => keyLoaderFrame(step / STEPS))
    const animations = [...(painting.current?.children ?? [])].map((layer, index) =>
      layer.animate(
        frames.map(frame => frame[index] as LayerStyle),
        { duration: CYCLE_MS, iterations: Number.POSITIVE_INFINITY },
      ),
    )
    return () => {
      for (const animation of animations) animation.cancel()
    }
  }, [])

  return (
    <div role="status" aria-label={message} className="flex flex-col items-center gap-3">
      <div ref={painting} style={{ width: size, height: size }} className="relative">
        <Layer style={STILL_GLOW}>
          <radialGradient id={`${id}-glow`}>
            <stop stopColor="var(--color-brand-400)" />
            <stop offset="1" stopColor="var(--color-brand-400)" stopOpacity="0" />
          </radialGradient>
          <circle cx="60" cy="60" r="52" fill={`url(#${id}-glow)`} />
        </Layer>
        <Layer style={STILL_KEY}>
          <linearGradient id={`${id}-key`} x2="0" y2="1">
            <stop stopColor="var(--color-brand-300)" />
            <stop offset="0.55" stopColor="var(--color-brand-500)" />
            <stop offset="1" stopColor="var(--color-brand-700)" />
          </linearGradient>
          <path d={KEY} fillRule="evenodd" fill={`url(#${id}-key)`} />
          <circle cx="60" cy="35" r="16.5" strokeWidth="1.6" className="fill-none stroke-gray-0/35" />
          <path
            d="M42.22 32.18A18 18 0 0 1 58.31 17.08"
            strokeWidth="3"
            strokeLinecap="round"
            className="fill-none stroke-gray-0/55"
          />
        </Layer>
        {SPARKLES.map(({ x, y }, index) => (
          <Layer key={x} style={{ ...STILL_SPARKLES[index], transformOrigin: `${x / 1.2}% ${y / 1.2}%` }}>
            <path
              d="M0-9C1-3 3-1 9 0 3 1 1 3 0 9-1 3-3 1-9 0-3-1-1-3 0-9Z"
              transform={`translate(${x} ${y})`}
              className="fill-brand-400"
            />
          </Layer>
        ))}
      </div>
      <p className="text-center text-gray-600 text-title-small dark:text-muted-foreground">{message}</p>
    </div>
  )
}

function Layer({ style, children }: { style: CSSProperties | undefined; children: ReactNode }) {
  return (
    <div style={style} className="absolute inset-0">
      <svg aria-hidden="true" viewBox="0 0 120 120">
        {children}
      </svg>
    </div>
  )
}
