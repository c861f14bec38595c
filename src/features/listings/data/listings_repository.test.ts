import { expect, test } from 'vitest'
import { ApiError } from '~/core/network/api_error'
import { type DemoOptions, demoContainer } from '~/testing/demo_container'
import { draftsOf, listingsOf } from '../../../../server/seeds/listings'
import { ListingForm } from '../domain/listing_form'
import { Listing } from '../domain/listing_models'
import { buildListingPayload } from '../domain/listing_payload'
import { validateListingForm } from '../domain/listing_validation'
import { listingsRepositoryProvider } from './listings_repository'

function open(options?: DemoOptions) {
  const demo = demoContainer(options)
  return { ...demo, repository: demo.container.read(listingsRepositoryProvider) }
}

const filled = new ListingForm({
  fields: {
    title: ' خانهٔ نمونه ',
    seller_phone: '+98 ۹۱۲ ۱۱۱ ۲۲۳۳',
    address: 'کوچهٔ یاس',
    tracking_code: 'A.1(',
    province_id: '8',
    city_id: '801',
    price: '۱۲٬۵۰۰',
    rooms: '2',
    building_age: '0',
    floor: '0',
    deed_type: 'booklet',
  },
  filingAdId: 'ad-1',
})

test('only a missing member takes its default, and an unrecognised status is unknown', () => {
  expect(Listing.fromJson({ status: null, rooms: 3.9 })).toMatchObject({ status: 'active', rooms: 3, floor: null })
  expect(['in-deal', 'inDeal', 7].map(status => Listing.fromJson({ status }).status)).toEqual([
    'in-deal',
    'unknown',
    'unknown',
  ])
  expect(() => Listing.fromJson({ rooms: '3' })).toThrow(TypeError)
})

test('a listing is created, found, changed and deleted', async () => {
  const { repository, server } = open()
  const saved = await repository.create(buildListingPayload(filled, filled.filingAdId))
  expect(saved).toMatchObject({ title: 'خانهٔ نمونه', sellerPhone: '09121112233', city: 'تهران', price: 12500 })
  expect(ListingForm.fromListing(saved).fields).toMatchObject({ floor: '0', building_age: '0', area: '' })
  expect((await repository.list({})).data?.[0]).toEqual(saved)
  for (const q of ['a.1(', '۰۹۱۲۱۱۱۲۲۳۳', saved.genericCode]) {
    expect((await repository.list({ q })).data).toContainEqual(saved)
  }
  expect((await repository.list({ q: '.*' })).total).toBe(0)

  await repository.changeStatus(saved.id, 'in-deal')
  await repository.save(filled.patch({ status: 'sold' }), saved.id)
  expect((await repository.history(saved.id)).map(change => change.newStatus)).toEqual(['sold', 'in-deal'])
  expect(server.received('PATCH /listings/*')[0]?.body).not.toHaveProperty('filing_ad_id')

  await repository.delete(saved.id)
  await expect(repository.get(saved.id)).rejects.toMatchObject({ statusCode: 404 })
})

test('an emptied field is cleared on the saved listing, which stays linked to its ad', async () => {
  const { repository } = open()
  const { id } = await repository.create(buildListingPayload(filled, filled.filingAdId))
  await repository.save(
    filled.patch({ seller_phone: '', address: '', tracking_code: '', property_type: 'land_old' }),
    id,
  )
  expect(await repository.get(id)).toMatchObject({
    sellerPhone: null,
    address: null,
    trackingCode: null,
    rooms: 0,
    buildingAge: null,
    floor: null,
    deedType: null,
    source: 'filing',
  })
})

test('the server names each faulty field', async () => {
  const form = filled.patch({ title: '', city_id: '401', status: 'rented' })
  const error = await open()
    .repository.create(buildListingPayload(form, null))
    .catch(error => error)
  expect(error).toBeInstanceOf(ApiError)
  expect(Object.keys(error.fields)).toEqual(['title', 'status', 'city_id'])
})

test('a draft keeps half-typed texts, and is updated under its id', async () => {
  const { repository } = open({ as: 'trial' })
  const { id } = await repository.saveDraft(new ListingForm(), null)
  const form = filled.patch({ area: '12,5' }).withMedia([{ kind: 'video', url: '/media/a.mp4' }])
  await repository.saveDraft(form, id)
  expect(ListingForm.fromJson((await repository.draft(id)).form)).toEqual(form)
  await repository.deleteDraft(id)
  expect(await repository.drafts()).toHaveLength(1)
})

test('filters and sorts are applied before the page is cut', async () => {
  const { repository, account } = open()
  const query = { deal_type: 'rent', status: 'active', max_deposit: 1e9, sort: 'price_desc', page_size: 5 }
  const prices = listingsOf(account)
    .filter(({ deal_type, status, price }) => deal_type === 'rent' && status === 'active' && price <= 1e9)
    .map(({ price }) => price)
    .sort((a, b) => b - a)
  const { data, total } = await repository.list({ ...query, page: 2 })
  expect(data).toHaveLength(5)
  expect([total, data?.map(({ price }) => price)]).toEqual([prices.length, prices.slice(5, 10)])
})

test('every seeded listing can be saved again as it is', async () => {
  const { repository } = open()
  for (const listing of (await repository.list({ page_size: 100 })).data ?? []) {
    const form = ListingForm.fromListing(listing)
    expect(validateListingForm(form)).toEqual({})
    expect(await repository.save(form, listing.id)).toEqual(listing)
  }
})

test("another account's ids are not found, and a locked account reads but does not write", async () => {
  const { repository, account, accountOf } = open({ as: 'paused' })
  const stranger = accountOf('main')
  await expect(repository.get(listingsOf(stranger)[0]?.id ?? '')).rejects.toMatchObject({ statusCode: 404 })
  await expect(repository.draft(draftsOf(stranger)[0]?.id ?? '')).rejects.toMatchObject({ statusCode: 404 })
  const own = await repository.get(listingsOf(account)[0]?.id ?? '')
  await expect(repository.delete(own.id)).rejects.toMatchObject({ statusCode: 403 })
  await expect(repository.saveDraft(filled, null)).rejects.toMatchObject({ statusCode: 403 })
})

test('locations lead from the provinces to the neighbourhoods of a city', async () => {
  const { repository } = open()
  expect(await repository.locations()).toHaveLength(31)
  expect(await repository.locations({ province: 8 })).toContainEqual({ id: 801, name: 'تهران' })
  expect((await repository.locations({ province: 8, city: 801 })).map(({ name }) => name)).toContain('پونک')
})

test('a reply without data fails for one item and is empty for a list; a slash in an id is escaped', async () => {
  const { repository, server } = open()
  server.switches.garbleNext('GET /listings/*', {})
  await expect(repository.get('a/b c')).rejects.toThrow('پاسخ سرور ناقص بود؛ دوباره تلاش کنید.')
  expect(server.received().at(-1)?.path).toBe('/listings/a%2Fb%20c')
  server.switches.garbleNext('GET /listing-drafts', {})
  expect(await repository.drafts()).toEqual([])
})
