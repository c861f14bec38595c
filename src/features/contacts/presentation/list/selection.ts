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

/** Whom the selection means on the page that the agent sees. */
export function recipientsOf(
  selection: Selection,
  { total, filter }: Pick<ContactsPage, 'total' | 'filter'>,
): Recipients {
  if (selection === 'all') return { all: true, count: total, contactIds: [], filter }
  return { all: false, count: selection.size, contactIds: [...selection], filter }
}
