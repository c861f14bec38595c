import { expect, test } from 'vitest'
import { atTotalOrShortPage, readAllPages, readAllPagesAtOnce } from './read_all_pages'

/** A list whose pages of ten hold `sizes` items. */
function listOf(sizes: number[], total: number | null) {
  const asked: number[] = []
  const read = async (page: number) => {
    asked.push(page)
    const items = Array<number>(sizes[page - 1] ?? 0).fill(page)
    return { items, page, pageSize: 10, total: total ?? items.length, hasTotal: total !== null }
  }
  return { asked, read }
}

test.for([
  { sizes: [10, 10, 5], total: 25, byTotal: 3, byShortPage: 3 },
  { sizes: [10, 10, 10], total: 20, byTotal: 2, byShortPage: 2 },
  { sizes: [10, 3], total: 15, byTotal: 3, byShortPage: 3 },
  { sizes: [10, 10], total: null, byTotal: 1, byShortPage: 3 },
  { sizes: [10, 4, 10], total: null, byTotal: 1, byShortPage: 2 },
])('reading stops at the right page: sizes $sizes, total $total', async ({ sizes, total, byTotal, byShortPage }) => {
  const [plain, short] = [listOf(sizes, total), listOf(sizes, total)]
  await readAllPages(plain.read)
  await readAllPages(short.read, atTotalOrShortPage)
  expect([plain.asked.length, short.asked.length]).toEqual([byTotal, byShortPage])
})

test('the reading fails at the second page if the server answers every page alike', async () => {
  const { asked, read } = listOf([10], 1000)
  await expect(readAllPages(() => read(1))).rejects.toThrow('repeats')
  expect(asked).toHaveLength(2)
})

test.for([
  { sizes: [2, 1, 1], total: 25, items: [1, 1, 2, 3] },
  { sizes: [1], total: 1e300, items: [1] },
  { sizes: [2, 1], total: null, items: [1, 1] },
  { sizes: [], total: 0, items: [] },
])('pages that are read at once stay in order, with a total of $total', async ({ sizes, total, items }) => {
  expect((await readAllPagesAtOnce(listOf(sizes, total).read)).items).toEqual(items)
})

test('at most six pages are read at once, and no new ones after a failure', async () => {
  const [asked, underWay]: [number[], Set<number>] = [[], new Set()]
  let most = 0
  const reading = readAllPagesAtOnce(async number => {
    asked.push(number)
    most = Math.max(most, underWay.add(number).size)
    await new Promise(setImmediate)
    underWay.delete(number)
    if (number === 9) throw new Error('no line')
    return { items: [number], page: number, pageSize: 1, total: 50, hasTotal: true }
  })
  await expect(reading).rejects.toThrow('no line')
  await expect.poll(() => underWay.size).toBe(0)
  expect(most).toBe(6)
  expect(asked.length).toBeLessThan(20)
})
