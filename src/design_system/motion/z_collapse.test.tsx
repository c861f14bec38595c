import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { withMotion } from '~/testing/device'
import { ZCollapse } from './z_collapse'

test('a message unfolds, and folds away still showing its text', async () => {
  await withMotion()
  const message = (text: string | null) => <ZCollapse open={text !== null}>{text}</ZCollapse>
  const { rerender, container } = await render(message(null))
  const textsWhileMoving: string[] = []
  container.addEventListener('transitionrun', event => {
    if (event.propertyName === 'grid-template-rows') textsWhileMoving.push(container.textContent)
  })
  await rerender(message('خطا'))
  await expect.poll(() => container.querySelector('[data-settling]')).toBeNull()
  await rerender(message(null))
  await expect.element(container).toBeEmptyDOMElement()
  expect(textsWhileMoving).toEqual(['خطا', 'خطا'])
})

test('content that is kept mounted is out of reach while folded, and keeps what was typed', async () => {
  const section = (open: boolean) => (
    <ZCollapse open={open} keepMounted>
      <input />
    </ZCollapse>
  )
  const { rerender } = await render(section(true))
  await page.getByRole('textbox').fill('پونک')
  await rerender(section(false))
  await expect.element(page.getByRole('textbox')).not.toBeInTheDocument()
  await rerender(section(true))
  await expect.element(page.getByRole('textbox')).toHaveValue('پونک')
})
