import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ZButton } from '~/design_system/buttons/z_button'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { ZToast } from '~/design_system/overlays/z_toast'
import { showZPage } from '~/design_system/page/z_modal_page'
import { withMotion } from '~/testing/device'
import { openApp, openComponent } from '~/testing/open_app'
import { AppFailure } from './page_failure'

beforeEach(async () => {
  const [width, height] = [innerWidth, innerHeight]
  await page.viewport(1280, 700)
  return () => page.viewport(width, height)
})

async function sidesOf(locator: ReturnType<typeof page.getByRole>) {
  const { left, right } = (await locator.findElement()).getBoundingClientRect()
  return [left, right]
}

test('bars, pages, sheets and toasts keep to one centred column, unless a page asks for the whole window', async () => {
  const { nav } = await openApp('/more')
  expect(await sidesOf(page.getByRole('navigation').last())).toEqual([400, 880])
  ZToast.info('toast')
  expect(await sidesOf(page.getByTestId('toast'))).toEqual([416, 864])
  void showZSheet(nav, () => 'sheet')
  expect(await sidesOf(page.getByRole('dialog'))).toEqual([400, 880])
  void showZPage(nav, () => <p>form</p>)
  expect(await sidesOf(page.getByText('form'))).toEqual([400, 880])
  void showZPage(nav, () => <p className="whole-window">video</p>)
  expect(await sidesOf(page.getByText('video'))).toEqual([0, 1280])
})

test('the failure screen of the whole app is visible in the column', async () => {
  const container = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'root' }))
  await render(<AppFailure error={new Error()} />, { container })
  expect(await sidesOf(page.getByRole('main'))).toEqual([400, 880])
  const title = page.getByText('برنامه باز نشد').element()
  const { x, y, width, height } = title.getBoundingClientRect()
  expect(document.elementFromPoint(x + width / 2, y + height / 2)).toBe(title)
})

async function dragRow(dx: number) {
  const row = page.getByTestId('row')
  const at = (x: number) => ({ x, y: 20 })
  await userEvent.dragAndDrop(row, row, { sourcePosition: at(240), targetPosition: at(240 + dx), force: true })
  return row.element()
}

test('dragging a sideways row with the mouse presses no button in it, and the next click counts', async () => {
  const onPressed = vi.fn()
  await openComponent(() => (
    <div data-testid="row" className="sideways flex">
      <ZButton label="wide" onPressed={onPressed} className="min-w-250" />
    </div>
  ))
  expect((await dragRow(150)).scrollLeft).toBe(-150)
  expect(onPressed).not.toHaveBeenCalled()
  await page.getByTestId('row').click()
  expect(onPressed).toHaveBeenCalledOnce()
})

test.each([
  [30, 0],
  [120, -480],
])('a gallery that a mouse drags by %i px ends at the scroll position %i', async (dx, offset) => {
  await withMotion()
  await openComponent(() => (
    <div data-testid="row" className="sideways flex snap-x snap-mandatory">
      {['a', 'b', 'c'].map(name => (
        <div key={name} className="h-20 w-full shrink-0 snap-start" />
      ))}
    </div>
  ))
  await page.getByTestId('row').hover()
  const row = await dragRow(dx)
  await expect.poll(() => [row.scrollLeft + 0, getComputedStyle(row).scrollSnapType]).toEqual([offset, 'x mandatory'])
})
