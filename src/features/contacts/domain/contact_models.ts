import * as json from '~/core/network/json'
import { isolatedContactPhone } from './contact_phone'

const text = json.text.or('')

export const CrmType = json.oneOf(
  {
    unknown: 'unknown',
    pastClient: 'past_client',
    potentialBuyer: 'potential_buyer',
    owner: 'owner',
    colleague: 'colleague',
  },
  'unknown',
)
export type CrmType = json.Type<typeof CrmType>

export const crmWire = (type: CrmType): string => String(CrmType.toJson(type))

export const ContactListingLink = json.model({
  listingId: text,
  listingTitle: text,
  /** "seeker", which the agent sets, or "owner", which the server derives from the listing's seller. */
  role: json.text.or('seeker'),
})
export type ContactListingLink = json.Type<typeof ContactListingLink>

export const Contact = json.model({
  /** Empty until it is saved. */
  id: text,
  firstName: text,
  lastName: text,
  phone: text,
  notes: text,
  crmType: CrmType,
  propertyCategories: json.list(json.text).or([]),
  listingLinks: json.list(ContactListingLink).or([]),
  smsConsent: json.bool.or(false),
  source: json.text.or('manual'),
  createdAt: text,
  updatedAt: text,
})
export type Contact = json.Type<typeof Contact>

export const BLANK_CONTACT = Contact.fromJson({})

const fullName = ({ firstName, lastName }: Contact) => `${firstName} ${lastName}`.trim()

export const contactHasName = (contact: Contact): boolean => fullName(contact) !== ''

export const displayName = (contact: Contact): string => fullName(contact) || contact.phone

/** The name, or else the phone as it stands inside Persian text. */
export const contactTitle = (contact: Contact): string => fullName(contact) || isolatedContactPhone(contact.phone)

export const linkTitle = (link: ContactListingLink): string => link.listingTitle || link.listingId

/** The body that creates or updates a contact, and the item of an import. */
export function upsert(contact: Contact) {
  return {
    first_name: contact.firstName.trim(),
    last_name: contact.lastName.trim(),
    phone: contact.phone,
    notes: contact.notes,
    crm_type: crmWire(contact.crmType),
    property_categories: contact.propertyCategories,
    listing_links: contact.listingLinks.filter(link => link.role === 'seeker').map(ContactListingLink.toJson),
    sms_consent: contact.smsConsent,
  }
}
