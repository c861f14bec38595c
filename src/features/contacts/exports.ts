export { formatContactPhone } from './domain/contact_phone'
