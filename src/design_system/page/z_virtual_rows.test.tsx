import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { tap } from '~/testing/locators'
import { openComponent } from '~/testing/open_app'
import { ZButton } from '../buttons/z_button'
import { ZPageScaffold } from './z_page_scaffold'
import { ZVirtualRows } from './z_virtual_rows'

const ROWS = Array.from({ length: 5000 }, (_, index) => index)

function Sample() {
  const [hasBlock, setBlock] = useState(false)
  return (
    <ZPageScaffold title="rows" actions={<ZButton label="block" onPressed={() => setBlock(true)} />}>
      {hasBlock && <div data-testid="block" style={{ height: 5000 }} />}
      <div>
        <ZVirtualRows items={ROWS} rowHeight={50}>
          {row => (
            <p key={row} style={{ height: 50 }}>
              row {row}
            </p>
          )}
        </ZVirtualRows>
      </div>
    </ZPageScaffold>
  )
}

test('the rows in sight are built, also after something above them has come or grown', async () => {
  await openComponent(Sample)
  const row = (number: number) => page.getByText(`row ${number}`, { exact: true })
  await expect.element(row(0)).toBeInViewport()
  expect(row(100).query()).toBeNull()

  await tap('block')
  const block = page.getByTestId('block').element() as HTMLElement
  const scroller = block.closest('.scroller') as HTMLElement
  scroller.scrollTop = 10_000
  await expect.element(row(101)).toBeInViewport()
  block.style.height = '9000px'
  scroller.scrollTop = 19_000
  await expect.element(row(201)).toBeInViewport()
})

test('a row takes a tap right after a scroll', async () => {
  await openComponent(Sample)
  const row = page.getByText('row 8', { exact: true })
  await expect.element(row).toBeInViewport()
  const scroller = row.element().closest('.scroller') as HTMLElement
  for (let step = 0; step < 5; step++) {
    scroller.scrollTop += 10
    await new Promise(requestAnimationFrame)
    const { x, y, width, height } = row.element().getBoundingClientRect()
    expect(document.elementFromPoint(x + width / 2, y + height / 2)).toBe(row.element())
  }
})
