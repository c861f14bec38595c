import * as json from '~/core/network/json'
import { tryParseIsoDate } from '~/core/utils/iso_date'

const text = json.text.or('')
const toman = json.int.orNull

/** The confirmed result of one call; also an item of the follow-ups. */
export const ContactCallResult = json.model({
  id: text,
  contactId: text,
  contactName: text,
  contactPhone: text,
  transcript: text,
  transaction: json.text.or('unknown'),
  neighborhoods: text,
  budget: toman,
  deposit: toman,
  rent: toman,
  movingTimeframe: text,
  nextAction: text,
  followUpAt: json.text.orNull,
  completedAt: json.text.orNull,
  createdAt: text,
})
export type ContactCallResult = json.Type<typeof ContactCallResult>

export function isOverdue({ followUpAt }: ContactCallResult): boolean {
  const due = tryParseIsoDate(followUpAt)
  return due !== null && due.getTime() < Date.now()
}
