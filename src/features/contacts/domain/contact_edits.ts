import { normalizeDigits } from '~/core/utils/number'
import type { Contact, ContactListingLink } from './contact_models'

/** Every field counts: texts as typed, the phone in any script of digits, categories and links in any order. */
export function isEdited(edited: Contact, stored: Contact): boolean {
  return fingerprint(edited) !== fingerprint(stored)
}

function fingerprint(contact: Contact) {
  const setOf = (keys: readonly string[]) => [...new Set(keys)].sort()
  return JSON.stringify({
    ...contact,
    phone: normalizeDigits(contact.phone),
    propertyCategories: setOf(contact.propertyCategories),
    listingLinks: setOf(contact.listingLinks.map(link => link.listingId)),
  })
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
