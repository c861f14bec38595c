import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { ZSearchField } from './z_search_field'

test('the clear button calls `onCleared` instead of `onChanged`, and leaves the focus in the field', async () => {
  const [onChanged, onCleared] = [vi.fn(), vi.fn()]
  const screen = await render(<ZSearchField value="تهران" hint="شهر" {...{ onChanged, onCleared }} />)
  const search = screen.getByRole('textbox')
  await search.click()
  await screen.getByRole('button', { name: 'پاک کردن جست‌وجو' }).click()
  await expect.element(search).toHaveFocus()
  expect([onCleared.mock.calls.length, onChanged.mock.calls.length]).toEqual([1, 0])
})
