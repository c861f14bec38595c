import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { studioListingsProvider } from './studio_listings_provider'

const pageOf = (from: number, count: number) => ({
  data: Array.from({ length: count }, (_, n) => ({ id: `${from + n}` })),
})

test.each([
  ['as the server gives them', [], 246],
  ['without a total, and shifted by one', [pageOf(0, 50), pageOf(49, 50), pageOf(99, 7)], 106],
  ['that repeat', [pageOf(0, 50), pageOf(0, 50)], 'دریافت همهٔ فایل‌ها کامل نشد. دوباره تلاش کنید.'],
  ['without data', [{}], 'فایل‌ها دریافت نشدند. دوباره تلاش کنید.'],
])('reading the listings from pages %s gives $2', async (_, pages, outcome) => {
  const { container, server } = demoContainer()
  for (const page of pages) server.switches.garbleNext('GET /listings', page)
  const read = container.read(studioListingsProvider.future)
  expect(
    await read.then(
      listings => listings.length,
      (error: Error) => error.message,
    ),
  ).toBe(outcome)
})
