import * as json from '~/core/network/json'
import { Contact } from './contact_models'

const count = json.int.or(0)

const ContactImportRow = json.model({
  row: count,
  /** "valid", "duplicate" or "invalid". */
  status: json.text.or('invalid'),
  reason: json.text.or(''),
  contact: Contact.orNull,
})
export type ContactImportRow = json.Type<typeof ContactImportRow>

/** The server's reading of a file, before anything is saved. */
export const ContactImportPreview = json.model({
  total: count,
  valid: count,
  duplicates: count,
  invalid: count,
  rows: json.list(ContactImportRow).or([]),
})
export type ContactImportPreview = json.Type<typeof ContactImportPreview>

export const ContactImportResult = json.model({ created: count, duplicates: count, invalid: count })
export type ContactImportResult = json.Type<typeof ContactImportResult>

export function validContacts({ rows }: ContactImportPreview): Contact[] {
  return rows.flatMap(({ status, contact }) => (status === 'valid' && contact ? [contact] : []))
}
