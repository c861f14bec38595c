import { memo } from 'react'
import { useStore } from '~/platform/state/store'
import { clamp } from '~/zolvane_video_engine/project/numbers'
import type { AudioClip, AudioSource } from '~/zolvane_video_engine/project/video_project'
import type { WaveformCache } from './media_caches'

const MIN_BAR = 0.06

/** The heights, 0..1, of `count` bars over the part of a file that a piece plays. */
export function waveformBars(
  peaks: readonly number[],
  count: number,
  duration: number,
  { sourceStart, sourceEnd }: Pick<AudioClip, 'sourceStart' | 'sourceEnd'>,
): number[] {
  if (peaks.length === 0 || !(duration > 0)) return []
  return Array.from({ length: count }, (_, bar) => {
    const t = sourceStart + ((bar + 0.5) / count) * (sourceEnd - sourceStart)
    return Math.max(MIN_BAR, peaks[clamp(Math.floor((t / duration) * peaks.length), 0, peaks.length - 1)] ?? 0)
  })
}

interface WaveformProps {
  waveforms: WaveformCache
  piece: AudioClip
  source: AudioSource
  width: number
}

export const Waveform = memo(function Waveform({ waveforms, piece, source, width }: WaveformProps) {
  useStore(waveforms)
  const count = clamp(Math.round(width / 4), 4, 400)
  const bars = waveformBars(waveforms.peaksOf(source.path) ?? [], count, source.duration, piece)
  if (bars.length === 0) return null
  const lines = bars.map((bar, index) => {
    const reach = Math.round(bar * 80)
    return `M${index} ${-reach}V${reach}`
  })
  return (
    <svg
      aria-hidden="true"
      data-testid={`waveform-${piece.id}`}
      viewBox={`-0.5 -100 ${count} 200`}
      preserveAspectRatio="none"
      className="pointer-events-none absolute inset-0 size-full stroke-gray-0/35"
    >
      <path
        d={lines.join('')}
        strokeWidth={Math.max(1, (width / count) * 0.55)}
        strokeLinecap="round"
        vectorEffect="non-scaling-stroke"
      />
    </svg>
  )
})
