import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { fingersOn, pinch, tapWithFinger } from '~/testing/fingers'
import type { PinchDrag, PinchDragHandlers } from './pinch_drag'
import { usePinchDrag } from './use_pinch_drag'

function Pad({ handlers, enabled = true }: { handlers: PinchDragHandlers; enabled?: boolean }) {
  return (
    <div {...usePinchDrag(handlers, { enabled })} data-testid="pad" className="m-5 size-75 touch-none select-none">
      <button type="button" className="size-12" onClick={event => event.currentTarget.replaceChildren('pressed')}>
        inner
      </button>
    </div>
  )
}

async function openPad(overrides: PinchDragHandlers = {}) {
  const log: string[] = []
  const updates: PinchDrag[] = []
  const at = ({ focal }: Pick<PinchDrag, 'focal'>) => `${Math.round(focal.x)},${Math.round(focal.y)}`
  const handlers: PinchDragHandlers = {
    onStart: gesture => log.push(`start ${gesture.pointerCount} at ${at(gesture)}`),
    onUpdate: gesture => updates.push(gesture),
    onEnd: () => log.push(`end at ${at(updates.at(-1) as PinchDrag)} ×${updates.at(-1)?.scale.toFixed(1)}`),
    onTap: contact => log.push(`tap at ${at(contact)}`),
    onRelease: ({ isCancelled }) => log.push(isCancelled ? 'cancelled' : 'released'),
    ...overrides,
  }
  const view = await render(<Pad handlers={handlers} />)
  return { log, updates, view, handlers, pad: page.getByTestId('pad').element() }
}

test('a gesture starts anew when a finger lands or lifts, so the focal point never jumps', async () => {
  const { log, updates, pad } = await openPad()
  const fingers = fingersOn(pad)
  await fingers.down([-100, 0])
  await fingers.move([[-40, 0]])
  await fingers.down([40, 0])
  await fingers.move([
    [-80, 20],
    [80, 20],
  ])
  await fingers.lift(0)
  await fingers.move([[80, 30]], { steps: 2 })
  await fingers.lift()
  await expect
    .poll(() => log)
    .toEqual([
      'start 1 at 50,150',
      'end at 110,150 ×1.0',
      'start 2 at 150,150',
      'end at 150,170 ×2.0',
      'start 1 at 230,170',
      'end at 230,180 ×1.0',
      'released',
    ])
  expect(Math.max(...updates.map(({ delta }) => Math.hypot(delta.x, delta.y)))).toBeLessThan(7)
})

test('a press that hardly moves is a tap; one with two fingers, or on a control inside the area, is not', async () => {
  const { log, pad } = await openPad()
  const fingers = fingersOn(pad)
  await fingers.down([0, 0])
  await fingers.move([[17, 0]])
  await fingers.lift()
  await fingers.down([-20, 0])
  await fingers.down([20, 0])
  await fingers.lift()
  await userEvent.click(page.getByText('inner'))
  await expect.element(page.getByText('pressed')).toBeVisible()
  expect(log).toEqual(['tap at 167,150', 'released', 'released', 'released'])
})

test('the horizontal scale follows the distance from left to right alone', async () => {
  const { updates, pad } = await openPad()
  const fingers = fingersOn(pad)
  await fingers.down([-20, -60])
  await fingers.down([20, 60])
  await fingers.move([undefined, [100, 60]])
  await fingers.lift()
  expect(updates.at(-1)?.horizontalScale).toBeCloseTo(3, 1)
  expect(updates.at(-1)?.scale).toBeCloseTo(1.34, 1)
  await pinch(pad, 200, 50)
  expect(updates.at(-1)?.scale).toBeCloseTo(0.25, 1)
})

test.each(['cancelled', 'switched off', 'removed'])('a drag ends once when it is %s', async how => {
  const { log, pad, view, handlers } = await openPad()
  const fingers = fingersOn(pad)
  await fingers.down([0, 0])
  await fingers.move([[50, 0]])
  if (how === 'cancelled') await fingers.cancel()
  else {
    await view.rerender(how === 'removed' ? <div /> : <Pad handlers={handlers} enabled={false} />)
    await fingers.move([[90, 0]])
    await fingers.lift()
    if (how === 'switched off') await tapWithFinger(pad)
  }
  await expect.poll(() => log).toEqual(['start 1 at 150,150', 'end at 200,150 ×1.0', 'cancelled'])
})

test('if `onStart` returns false, the rest of the touch is ignored', async () => {
  const onStart = vi.fn(() => false)
  const { log, updates, pad } = await openPad({ onStart })
  await pinch(pad, 50, 200)
  expect(onStart).toHaveBeenCalledOnce()
  expect([log, updates]).toEqual([['cancelled'], []])
})
