import { useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { lifecycle } from '~/platform/device/lifecycle'
import { button } from '~/testing/locators'
import { openComponent } from '~/testing/open_app'
import { PayButton } from './pay_button'

test('a press pays only when the price has been visible for 0.8 s, whatever made it appear', async () => {
  const onPressed = vi.fn()
  let show = (_: { cost: number | null; loading?: boolean }) => {}
  const { nav } = await openComponent(() => {
    const [shown, setShown] = useState<Parameters<typeof show>[0]>({ cost: null })
    show = next => flushSync(() => setShown(next))
    return <PayButton label="ساخت" {...{ ...shown, onPressed }} />
  })
  const press = () => (button('ساخت').element() as HTMLElement).click()
  press()
  expect(onPressed, 'asks for the price').toHaveBeenCalledOnce()

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const arrivals: [string, () => unknown][] = [
    ['the answer', () => show({ cost: 20 })],
    ['another price', () => show({ cost: 24 })],
    [
      'the same price, asked for anew',
      () => {
        show({ cost: null })
        show({ cost: 24 })
      },
    ],
    [
      'a spinner that had covered it',
      () => {
        show({ cost: 24, loading: true })
        vi.advanceTimersByTime(800)
        show({ cost: 24 })
      },
    ],
    [
      'her return to the app',
      () => {
        flushSync(() => lifecycle.report('hidden'))
        lifecycle.report('resumed')
      },
    ],
    [
      'her return to the page',
      async () => {
        void nav.pushPage(() => null)
        await expect.element(button('ساخت')).not.toBeInTheDocument()
        nav.back()
      },
    ],
  ]
  for (const [name, arrive] of arrivals) {
    onPressed.mockClear()
    await arrive()
    await expect.element(button('ساخت'), { message: name }).toBeDisabled()
    vi.advanceTimersByTime(799)
    press()
    expect(onPressed, name).not.toHaveBeenCalled()
    vi.advanceTimersByTime(1)
    await expect.element(button('ساخت'), { message: name }).toBeEnabled()
    press()
    expect(onPressed, name).toHaveBeenCalledOnce()
  }
})
