import { useHasEntered } from './use_has_entered'
import { zEntrance } from './z_entrance'

/** Gives a row its props: the first `count` rows of the first list enter one after another, all others just stand. */
export function useListEntrance(hasItems: boolean, count: number) {
  const hasEntered = useHasEntered(hasItems)
  return (index: number, className?: string) =>
    !hasEntered && index < count ? zEntrance(index, className) : { className }
}
