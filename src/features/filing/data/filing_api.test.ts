import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { inTehran } from '../../../../server/seeds/filing'
import { NO_FILTERS } from '../domain/filing_filters'
import { FilingAd, FilingArea } from '../domain/filing_models'
import { filingApiProvider } from './filing_api'

function openApi() {
  const { container, server } = demoContainer()
  return { api: container.read(filingApiProvider), server }
}

test('unknown texts become their fallbacks, and only fields for whole numbers drop a fraction', () => {
  const ad = FilingAd.fromJson({
    id: 'a1',
    source: 'other',
    personalConfidence: 'low',
    personal: { sellerVerdict: 'both' },
    details: { totalPrice: 2500000000.7, areaM2: 85.5, bedrooms: null },
  })
  expect(ad).toMatchObject({ source: 'unknown', personalConfidence: null, precisionTier: null, title: '' })
  expect(ad.personal?.sellerVerdict).toBe('none')
  expect(ad.details).toMatchObject({ totalPrice: 2500000000, areaM2: 85.5, bedrooms: null, images: [] })
  expect(FilingArea.fromJson({ max: 3.9 }).max).toBe(3)
})

test.each([
  { id: null },
  { title: 7 },
  { source: 1 },
  { details: { images: ['a', 2] } },
  { details: { deposit: '5' } },
])('one ad with %j fails the whole page', async wrong => {
  const { api, server } = openApi()
  server.switches.garbleNext('GET /filing/ads', { data: [{ id: 'a1' }, { id: 'a2', ...wrong }] })
  await expect(api.ads(NO_FILTERS)).rejects.toThrow(TypeError)
})

test('what an answer leaves out gets its default', async () => {
  const { api, server } = openApi()
  server.switches.garbleNext('/filing/ads', { data: [{ id: 'a1' }] })
  for (const path of ['area', 'options', 'settings', 'settings', 'ads/*/personal']) {
    server.switches.garbleNext(`/filing/${path}`, { data: null })
  }
  expect(await api.ads(NO_FILTERS, 3)).toMatchObject({ total: 1, page: 3 })
  expect(await api.area()).toEqual({ areas: [], max: 5, unlimited: false, pending: null })
  expect(await api.options()).toEqual([])
  expect(await api.settings()).toEqual({ precision: 'high' })
  expect(await api.saveSettings('low')).toEqual({ precision: 'low' })
  expect(await api.updatePersonal('a/b c', { favorite: true })).toBeNull()
  expect(server.received().at(-1)?.path).toBe('/filing/ads/a%2Fb%20c/personal')
})

test('areas change at once until there are five, then only by a request', async () => {
  const { api } = openApi()
  const five = inTehran('punak', 'gisha', 'vanak', 'narmak', 'ekbatan')
  expect(await api.selectArea(five)).toMatchObject({ areas: five, pending: null })
  expect(await api.selectArea(inTehran('chitgar'))).toMatchObject({
    areas: five,
    pending: { areas: inTehran('chitgar') },
  })
})
