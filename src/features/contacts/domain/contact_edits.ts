import { normalizeDigits } from '~/core/utils/number'
import type { Contact, ContactListingLink } from './contact_models'

/** Texts count as typed, the phone in any script of digits, categories and links in any order. */
export function isEdited(edited: Contact, stored: Contact): boolean {
  return fingerprint(edited) !== fingerprint(stored)
}

function fingerprint({ firstName, lastName, phone, notes, crmType, propertyCategories, listingLinks }: Contact) {
  const sets = [propertyCategories, listingLinks.map(link => link.listingId)].map(keys => [...new Set(keys)].sort())
  return JSON.stringify([firstName, lastName, normalizeDigits(phone), notes, crmType, sets])
}

/** Keys that the app has no chip for stay. */
export function withCategory(keys: readonly string[], key: string, isOn: boolean): string[] {
  const others = keys.filter(other => other !== key)
  return isOn ? [...others, key] : others
}

export function withLink(links: readonly ContactListingLink[], link: ContactListingLink, isOn: boolean) {
  const others = links.filter(other => other.listingId !== link.listingId)
  return isOn ? [...others, link] : others
}
