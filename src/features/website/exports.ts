export { PageAddress } from './presentation/page_address'
