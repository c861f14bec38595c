import { motion, ZMotion } from '~/design_system/theme/z_motion'
import { display } from '~/platform/device/display'

/** Scrolls to an element once the step has slid in and its optional part has unfolded. The result calls it off. */
export function revealWhenSettled(find: () => Element | null | undefined): () => void {
  const behavior = display.reduceMotion() ? 'auto' : 'smooth'
  const timer = setTimeout(() => find()?.scrollIntoView({ block: 'center', behavior }), motion(ZMotion.slowMs))
  return () => clearTimeout(timer)
}
