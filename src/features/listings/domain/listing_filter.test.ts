import { expect, test } from 'vitest'
import { buildListingFilters, type ListingSearch } from './listing_filter'

const bounds = { min_price: '0', max_price: '-5', min_deposit: '۵۰٬۰۰۰', max_deposit: 'زیاد', min_monthly_rent: ' ' }

test.each<[Partial<ListingSearch>, object]>([
  [
    { search: ' ۱۲۳ ', page: 1 },
    { q: '123', page: 1, page_size: 20 },
  ],
  [
    { status: 'sold', sort: 'oldest', filters: { category: 'construction' } },
    { status: 'sold', sort: 'oldest', category: 'construction' },
  ],
  [{ filters: { ...bounds, deal_type: 'all' } }, { min_price: 0 }],
  [{ filters: { ...bounds, deal_type: 'rent' } }, { deal_type: 'rent', min_deposit: 50000 }],
])('the search %j sends the query %j', (search, query) => {
  expect(buildListingFilters({ filters: {}, page: 0, search: '', sort: 'newest', status: 'all', ...search })).toEqual(
    query,
  )
})
