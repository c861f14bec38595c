import * as json from '~/core/network/json'
import { NO_SECTION, sectionLabel } from './ticket_sections'

export const SupportTicket = json.model({
  id: json.text,
  userName: json.text.or(''),
  title: json.text,
  description: json.text,
  section: json.text.or(NO_SECTION),
  /** Mostly a path on the API's server; empty without an image. */
  imageUrl: json.text.or(''),
  reply: json.text.or(''),
  repliedAt: json.text.orNull,
  createdAt: json.text,
})
export type SupportTicket = json.Type<typeof SupportTicket>

export const isAnswered = (ticket: SupportTicket): boolean => ticket.reply !== ''

export function ticketSectionLabel({ section }: SupportTicket): string | null {
  return section === NO_SECTION ? null : sectionLabel(section)
}
