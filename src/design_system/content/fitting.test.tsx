import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { setTextScale } from '~/testing/device'
import IconOnwards from '~icons/ic/round-chevron-right'
import { ZButton } from '../buttons/z_button'
import { ZTextField } from '../fields/z_text_field'
import { scrollIntoSight } from '../page/scroll_into_sight'
import { ZShrinkToFit } from './z_shrink_to_fit'

const element = (testId: string) => page.getByTestId(testId).element()
const box = (testId: string) => element(testId).getBoundingClientRect()

test('content that grows too wide shrinks towards the start, and is never enlarged', async () => {
  await render(
    <div data-testid="room" className="w-25">
      <ZShrinkToFit>
        <span data-testid="content" style={{ width: '4rem' }} />
      </ZShrinkToFit>
    </div>,
  )
  expect(box('content').width).toBe(64)
  setTextScale(2)
  await expect.poll(() => box('content').width).toBe(100)
  expect(box('content').right).toBe(box('room').right)
})

test.each([
  [1.2, 16.8],
  [2, 21],
])('under a cap of 1.5, the text scale %f gives text of %f px', async (scale, sizePx) => {
  setTextScale(scale)
  await render(
    <div className="max-text-scale-150">
      <ZButton label="button" />
      <p>plain</p>
    </div>,
  )
  for (const text of ['button', 'plain']) {
    expect(getComputedStyle(page.getByText(text).element()).fontSize).toBe(`${sizePx}px`)
  }
})

test.each([
  [undefined, 440],
  [0, 600],
  [0.25, 560],
])('scrolling an item into sight with the alignment %s moves only its own list, to %i', async (alignment, offset) => {
  await render(
    <div data-testid="outer" className="scroller h-25">
      <div data-testid="list" className="scroller mt-50 h-50">
        <div data-testid="item" className="my-150 h-10" />
      </div>
    </div>,
  )
  scrollIntoSight(element('item'), { alignment })
  await expect.poll(() => element('list').scrollTop).toBe(offset)
  expect(element('outer').scrollTop).toBe(0)
})

test('a multiline field grows from `minLines` to `maxLines`', async () => {
  const field = (value: string) => (
    <ZTextField kind="multiline" minLines={1} maxLines={2} value={value} testId="field" />
  )
  const lines = () => Math.round((box('field').height - 30) / 27.2)
  const view = await render(field(''))
  expect(lines()).toBe(1)
  await view.rerender(field('a\nb\nc\nd'))
  expect(lines()).toBe(2)
})

test('a directional icon is mirrored, except in a part that runs from left to right', async () => {
  await render(
    <>
      <IconOnwards data-testid="rtl" />
      <div dir="ltr">
        <IconOnwards data-testid="ltr" />
      </div>
    </>,
  )
  expect(['rtl', 'ltr'].map(id => getComputedStyle(element(id)).scale)).toEqual(['-1 1', 'none'])
})
