export { formatContactPhone, isolatedContactPhone } from './domain/contact_phone'
export { hasNotes } from './domain/contact_rules'
