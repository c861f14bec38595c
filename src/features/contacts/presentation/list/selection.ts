import { toggled } from '~/core/utils/toggled'
import type { ContactsPage } from '../../data/contacts_controller'
import type { Recipients } from '../../domain/message_rules'

/** Ids in the order of their picking, or every contact that matches the list's filter, loaded or not. */
export type Selection = ReadonlySet<string> | 'all'

export const isSelected = (selection: Selection, id: string): boolean => selection === 'all' || selection.has(id)

/** Touching a card while all are selected leaves just that one. */
export function toggledSelection(selection: Selection, id: string): Selection {
  return new Set(toggled(selection === 'all' ? [] : selection, id))
}

/** After a deletion. What was picked while it ran stays. */
export function selectionWithout(selection: Selection | null, deletedIds: readonly string[]): Selection | null {
  if (selection === null || selection === 'all') return null
  const deleted = new Set(deletedIds)
  const left = [...selection].filter(id => !deleted.has(id))
  return left.length > 0 ? new Set(left) : null
}

/** Whom the selection means on the page that the agent sees: a picked one may have left it with a reload. */
export function recipientsOf(
  selection: Selection,
  { items, total, filter }: Pick<ContactsPage, 'items' | 'total' | 'filter'>,
): Recipients {
  if (selection === 'all') return { all: true, count: total, contactIds: [], filter }
  const shown = new Set(items.map(({ id }) => id))
  const contactIds = [...selection].filter(id => shown.has(id))
  return { all: false, count: contactIds.length, contactIds, filter }
}
