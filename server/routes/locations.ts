import { api, type Context, ok, refuse, signedIn } from '../api'
import { CITIES, cityById, type Place, PROVINCES, provinceById } from '../seeds/locations'

export const locationRoutes = api()
  .get('/locations/provinces', c => alphabetical(c, PROVINCES))
  .get('/locations/provinces/:id/cities', c => {
    const province = provinceById(Number(c.req.param('id')))
    return alphabetical(c, province && CITIES.filter(city => city.provinceId === province.id))
  })
  .get('/locations/cities/:id/neighborhoods', c => alphabetical(c, cityById(Number(c.req.param('id')))?.neighborhoods))

function alphabetical(c: Context, places: readonly Place[] | undefined) {
  signedIn(c)
  if (!places) refuse(404, 'not_found', 'این موقعیت پیدا نشد')
  const sorted = places.toSorted((a, b) => a.name.localeCompare(b.name, 'fa'))
  return ok(
    c,
    sorted.map(({ id, name }) => ({ id, name })),
  )
}
