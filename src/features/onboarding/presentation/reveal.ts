import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { motion, ZMotion } from '~/design_system/theme/z_motion'

/** Scrolls to an element once the step has slid in and its optional part has unfolded. The result calls it off. */
export function revealWhenSettled(find: () => Element | null | undefined): () => void {
  const timer = setTimeout(() => scrollIntoSight(find(), { alignment: 0.5 }), motion(ZMotion.slowMs))
  return () => clearTimeout(timer)
}
