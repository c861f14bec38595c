import { type ReactNode, useEffect, useRef } from 'react'
import { zEntrance } from '~/design_system/motion/z_entrance'
import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { ZMotion } from '~/design_system/theme/z_motion'

/**
 * The card of a paid job. The page glides to that of a new job, but not to the one that it opened with, nor again when
 * an edit and its undoing hide and show the card.
 */
export function JobSlot({ jobId, children }: { jobId: string | undefined; children: ReactNode }) {
  const box = useRef<HTMLDivElement>(null)
  const knownId = useRef(jobId)
  useEffect(() => {
    if (jobId === undefined || jobId === knownId.current) return
    knownId.current = jobId
    return scrollIntoSight(box.current, { durationMs: ZMotion.slowMs, easing: 'emphasized' })
  }, [jobId])
  return (
    jobId !== undefined && (
      <div key={jobId} ref={box} {...zEntrance(0, 'scroll-mt-3')}>
        {children}
      </div>
    )
  )
}
