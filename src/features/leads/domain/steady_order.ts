import type { InboxConversation } from './leads_models'

/**
 * The conversations as they stand on the screen, with their newest content: a poll must not move them under the finger.
 * `hasNews` tells that an unread or a new one belongs higher up.
 */
export function inSteadyOrder(shownIds: readonly string[], now: readonly InboxConversation[]) {
  const places = new Map(shownIds.map((id, place) => [id, place]))
  const placeOf = ({ id }: InboxConversation) => places.get(id) ?? -1
  const known = now.filter(({ id }) => places.has(id)).sort((one, other) => placeOf(one) - placeOf(other))
  const items = [...known, ...now.slice(now.findLastIndex(({ id }) => places.has(id)) + 1)]
  const isBelow = (one: InboxConversation, place: number) => one.unreadCount > 0 && items.indexOf(one) > place
  return { items, hasNews: items.length < now.length || now.some(isBelow) }
}
