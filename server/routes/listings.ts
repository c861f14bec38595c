import { api, bodyOf, type Context, named, noContent, now, ok, paged, refuseInvalid, signedIn, textOf } from '../api'
import { findListings } from '../listings/find_listings'
import { listingJson, type StoredDraft, type StoredListing, setStatus, statusesOf } from '../listings/listing'
import { readListing } from '../listings/read_listing'
import { draftsOf, listingsOf, nextListingCode } from '../seeds/listings'
import { newId } from '../store'
import { requireActive } from './plan'

export const listingRoutes = api()
  .get('/listings', c => paged(c, findListings(listingsOf(signedIn(c)), c.req.query()), listingJson))
  .post('/listings', async c => {
    const account = writer(c)
    const body = await bodyOf(c)
    const listing: StoredListing = {
      ...readListing(body),
      id: newId(),
      generic_code: nextListingCode(account),
      filing_ad_id: textOf(body.filing_ad_id) || null,
      created_at: now(c),
      build_year: null,
      history: [],
    }
    listingsOf(account).unshift(listing)
    return ok(c, listingJson(listing), 201)
  })
  .get('/listings/:id', c => ok(c, listingJson(namedItem(c, listingsOf(signedIn(c))))))
  .patch('/listings/:id', async c => {
    const listing = namedItem(c, listingsOf(writer(c)))
    const edited = readListing(await bodyOf(c))
    setStatus(listing, edited.status, now(c))
    return ok(c, listingJson(Object.assign(listing, edited)))
  })
  .delete('/listings/:id', c => remove(c, listingsOf(writer(c))))
  .patch('/listings/:id/status', async c => {
    const listing = namedItem(c, listingsOf(writer(c)))
    const status = textOf((await bodyOf(c)).status)
    if (![...statusesOf(listing.deal_type), listing.status].includes(status)) {
      refuseInvalid({ status: 'وضعیت با نوع معامله همخوان نیست' })
    }
    setStatus(listing, status, now(c))
    return ok(c, listingJson(listing))
  })
  .get('/listings/:id/status-history', c => ok(c, namedItem(c, listingsOf(signedIn(c))).history))
  .get('/listing-drafts', c => ok(c, draftsOf(signedIn(c)).toSorted(lastSavedFirst)))
  .post('/listing-drafts', async c => {
    const drafts = draftsOf(writer(c))
    const draft = { id: newId(), form: await formOf(c), created_at: now(c), updated_at: now(c) }
    drafts.unshift(draft)
    return ok(c, draft, 201)
  })
  .get('/listing-drafts/:id', c => ok(c, namedItem(c, draftsOf(signedIn(c)))))
  .patch('/listing-drafts/:id', async c => {
    const draft = namedItem(c, draftsOf(writer(c)))
    return ok(c, Object.assign(draft, { form: await formOf(c), updated_at: now(c) }))
  })
  .delete('/listing-drafts/:id', c => remove(c, draftsOf(writer(c))))

const writer = (c: Context) => requireActive(signedIn(c))
const lastSavedFirst = (a: StoredDraft, b: StoredDraft) => Date.parse(b.updated_at) - Date.parse(a.updated_at)

const namedItem = <T extends { id: string }>(c: Context, items: T[]) => named(c, items, 'این فایل پیدا نشد')

function remove<T extends { id: string }>(c: Context, items: T[]) {
  items.splice(items.indexOf(namedItem(c, items)), 1)
  return noContent(c)
}

async function formOf(c: Context) {
  const { form } = await bodyOf(c)
  if (typeof form !== 'object' || form === null || Array.isArray(form)) refuseInvalid({ form: 'پیش‌نویس خوانده نشد' })
  return form as StoredDraft['form']
}
