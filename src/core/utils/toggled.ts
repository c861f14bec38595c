/** A new list without `item` if it was there, else with it at the end. */
export function toggled<T>(chosen: Iterable<T>, item: T): T[] {
  const items = new Set(chosen)
  if (!items.delete(item)) items.add(item)
  return [...items]
}
