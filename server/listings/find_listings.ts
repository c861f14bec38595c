import { matchesSearch } from '../../src/core/utils/search'
import { cityById } from '../seeds/locations'
import type { StoredListing } from './listing'

type Query = Record<string, string>
type Order = (a: StoredListing, b: StoredListing) => number

const newestFirst: Order = (a, b) => Date.parse(b.created_at) - Date.parse(a.created_at)
const ORDERS = new Map<string | undefined, Order>([
  ['oldest', (a, b) => newestFirst(b, a)],
  ['price_asc', (a, b) => a.price - b.price],
  ['price_desc', (a, b) => b.price - a.price],
  ['area_asc', (a, b) => a.area - b.area],
  ['area_desc', (a, b) => b.area - a.area],
])

/** Returns the listings that match the query, sorted as it asks. */
export function findListings(listings: readonly StoredListing[], query: Query): StoredListing[] {
  const words = (query.q ?? '').split(/\s+/).filter(Boolean)
  const is = (key: 'status' | 'category' | 'deal_type', listing: StoredListing) =>
    !query[key] || query[key] === listing[key]
  const isWithin = (name: string, amount: number) =>
    amount >= Number(query[`min_${name}`] ?? 0) && amount <= Number(query[`max_${name}`] ?? Number.POSITIVE_INFINITY)
  return listings
    .filter(listing => is('status', listing) && is('category', listing) && is('deal_type', listing))
    .filter(({ price }) => isWithin('price', price) && isWithin('deposit', price))
    .filter(listing => isWithin('monthly_rent', listing.monthly_rent ?? 0))
    .filter(listing => words.length === 0 || hasWords(listing, words))
    .sort(ORDERS.get(query.sort) ?? newestFirst)
}

function hasWords(listing: StoredListing, words: string[]): boolean {
  const { title, description, neighborhood, address, generic_code, tracking_code, seller_phone, city_id } = listing
  const texts = [title, description, neighborhood, address, generic_code, tracking_code, seller_phone]
  const searched = [...texts, cityById(city_id)?.name].join(' ')
  return words.every(word => matchesSearch(searched, word))
}
