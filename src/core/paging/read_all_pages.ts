import type { Page } from '../network/api_client'

type ReadPage<T> = (page: number) => Promise<Page<T>>

/** Whether `last` ends the reading; `all` holds its items too. A rule may also throw. */
type StopRule<T> = (last: Page<T>, all: readonly T[]) => boolean

/** A reply without a total is the only page. */
const atTotal: StopRule<unknown> = (last, all) => all.length >= last.total

/** Without a total the reading goes on to the first page that is not full. */
export const atTotalOrShortPage: StopRule<unknown> = (last, all) =>
  last.hasTotal ? atTotal(last, all) : last.items.length < last.pageSize

/**
 * Reads page after page, until one is empty or `isLast` says so. A failed page fails the whole, and so does one that
 * repeats the last: such a server would be asked for ever.
 */
export async function readAllPages<T>(read: ReadPage<T>, isLast: StopRule<T> = atTotal): Promise<T[]> {
  const all: T[] = []
  let lastContent = ''
  for (let number = 1; ; number++) {
    const page = await read(number)
    all.push(...page.items)
    if (page.items.length === 0 || isLast(page, all)) return all
    const content = JSON.stringify(page.items)
    if (content === lastContent) throw new Error(`Page ${number} repeats the one before it`)
    lastContent = content
  }
}

const SIDE_BY_SIDE = 6

interface AllPages<T> {
  readonly items: readonly T[]
  /** That of the first page, whatever the others held. */
  readonly total: number
}

/** Reads the first page, and then all the others that its total promises, a few at a time. */
export async function readAllPagesAtOnce<T>(read: ReadPage<T>): Promise<AllPages<T>> {
  const first = await read(1)
  const pages = [first]
  let last = first.pageSize > 0 ? Math.ceil(first.total / first.pageSize) : 1
  let next = 2
  async function readOn() {
    while (next <= last) {
      const number = next++
      const page = await read(number)
      pages[number - 1] = page
      // The total promised too much.
      if (page.items.length === 0) last = 0
    }
  }
  await Promise.all(Array.from({ length: SIDE_BY_SIDE }, readOn)).catch(error => {
    last = 0
    throw error
  })
  return { items: pages.flatMap(page => page.items), total: first.total }
}
