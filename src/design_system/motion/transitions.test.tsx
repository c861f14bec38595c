import { useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { withMotion } from '~/testing/device'
import { openApp, openComponent } from '~/testing/open_app'
import { ZButton } from '../buttons/z_button'
import { showZSheet } from '../overlays/z_sheet'
import { ZOpenContainer } from './z_open_container'
import { ZSharedAxisTransition } from './z_shared_axis_transition'

const leftOf = (text: string) => page.getByText(text).element().getBoundingClientRect().left
const isEnding = (one: Animation) => one.playState === 'running' && one.effect?.getTiming().iterations === 1
const atRest = () => expect.poll(() => document.getAnimations().some(isEnding)).toBe(false)

test('a step comes from the left, or from the right going back; the old one is out of reach and then gone', async () => {
  await withMotion()
  let show = (_: number) => {}
  await openComponent(() => {
    const [step, setStep] = useState(1)
    show = next => flushSync(() => setStep(next))
    return (
      <ZSharedAxisTransition contentKey={step} isBackward={step === 1}>
        <p>step {step}</p>
      </ZSharedAxisTransition>
    )
  })
  const first = await page.getByText('step 1').findElement()
  await atRest()
  show(2)
  expect([leftOf('step 2'), first.closest('[inert]')?.isConnected]).toEqual([-30, true])
  await expect.poll(() => first.isConnected).toBe(false)
  show(1)
  expect(leftOf('step 1')).toBe(30)
})

test('a page opened from a card lies in the same tab, starts where the card is, and outlives the card', async () => {
  await withMotion()
  const { nav } = await openApp()
  let removeCard = () => {}
  void nav.pushPage(() => {
    const [isListed, setListed] = useState(true)
    removeCard = () => flushSync(() => setListed(false))
    return (
      <div className="p-10">
        {isListed && (
          <ZOpenContainer
            closedBuilder={open => <ZButton label="card" onPressed={open} />}
            openBuilder={close => <ZButton label="close" testId="opened" expand onPressed={close} />}
          />
        )}
      </div>
    )
  })
  const card = (await page.getByRole('button', { name: 'card' }).findElement()) as HTMLElement
  await atRest()
  flushSync(() => card.click())
  expect(page.getByTestId('opened').element().getBoundingClientRect().left).toBeCloseTo(40)
  expect([nav.state.root.length, nav.state.tabs.more.length]).toEqual([0, 3])
  removeCard()
  await page.getByTestId('opened').click()
  await expect.element(page.getByTestId('opened')).not.toBeInTheDocument()
})

test('a page enters from the left, and keeps its scroll position under pages, sheets and other tabs', async () => {
  await withMotion()
  const { nav } = await openApp()
  await expect.element(page.getByRole('main')).toBeVisible()
  await atRest()
  const Long = () => (
    <div data-testid="long" className="scroller h-full">
      <p style={{ height: 3000 }}>long</p>
    </div>
  )
  flushSync(() => void nav.pushPage(Long))
  expect(leftOf('long')).toBe(-30)
  const list = page.getByTestId('long').element()
  list.scrollTop = 700
  const steps = [
    () => nav.pushPage(() => null),
    () => showZSheet(nav, () => null),
    () => nav.pushPage(() => null),
    ...[nav.back, nav.back, () => nav.show('home'), () => nav.show('more'), nav.back],
  ]
  for (const step of steps) {
    expect(list.checkVisibility({ visibilityProperty: true })).toBe(step === steps[0])
    flushSync(() => void step())
    await atRest()
  }
  expect([list.checkVisibility({ visibilityProperty: true }), list.scrollTop, leftOf('long')]).toEqual([true, 700, 0])
})
