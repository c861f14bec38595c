import { api, bodyOf, type Context, named, noContent, ok, refuse, signedIn, site } from '../api'
import { listingsOf } from '../seeds/listings'
import { toursOf } from '../seeds/tours'
import { newId } from '../store'
import { readTour, type StoredTour } from '../tours/tour'
import { missingTourPage, tourPage } from '../tours/tour_page'
import { requireActive, requireFeature } from './plan'

const apiRoutes = api()
  .get('/tours', c => {
    const tours = toursOf(signedIn(c)).filter(tour => tour.listing_id === c.req.query('listing_id'))
    return ok(c, tours)
  })
  .post('/tours', async c => {
    const account = writer(c)
    const body = await bodyOf(c)
    const listing = listingsOf(account).find(({ id }) => id === body.listing_id)
    if (!listing) refuse(404, 'not_found', 'این فایل پیدا نشد.')
    const tour = { id: newId(), listing_id: listing.id, ...readTour(body) }
    toursOf(account).unshift(tour)
    return ok(c, tour, 201)
  })
  .put('/tours/:id', async c => ok(c, Object.assign(namedTour(c, toursOf(writer(c))), readTour(await bodyOf(c)))))
  .delete('/tours/:id', c => {
    const tours = toursOf(writer(c))
    tours.splice(tours.indexOf(namedTour(c, tours)), 1)
    return noContent(c)
  })

export const tourRoutes = site()
  .route('/', apiRoutes)
  .get('/media/tours/:page', c => {
    const tour = c.env.accounts.flatMap(toursOf).find(({ id }) => `${id}.html` === c.req.param('page'))
    return tour ? c.html(tourPage(tour)) : c.html(missingTourPage(), 404)
  })

const writer = (c: Context) => requireFeature(requireActive(signedIn(c)), 'virtual_tour')

const namedTour = (c: Context, tours: StoredTour[]) => named(c, tours, 'این تور پیدا نشد.')
