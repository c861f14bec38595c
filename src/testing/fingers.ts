import { onTestFinished } from 'vitest'
import { send } from './devtools'

/** Pixels to the right of and below the middle of the element. */
type Offset = readonly [x: number, y: number]

/** Taken before any test fakes the clock. */
const onNextFrame = requestAnimationFrame.bind(window)

/** Real touch input on `element`, as it lies now. Fingers count in the order in which they landed. */
export function fingersOn(element: Element) {
  // The test's page is a frame of the runner's, which may be scaled.
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight)
  const scale = frame.width / innerWidth
  const { left, top, width, height } = element.getBoundingClientRect()
  let fingers: { id: number; x: number; y: number }[] = []
  let lastId = 0

  const dispatch = (type: string, points: typeof fingers) =>
    send('Input.dispatchTouchEvent', {
      type,
      touchPoints: points.map(({ id, x, y }) => ({
        id,
        x: frame.left + (left + width / 2 + x) * scale,
        y: frame.top + (top + height / 2 + y) * scale,
      })),
    })

  /** Lands one more finger. */
  async function down([x, y]: Offset) {
    fingers.push({ id: lastId++, x, y })
    await dispatch('touchStart', fingers)
  }

  /** Moves the fingers together, each to its target; one without a target rests. A throw lifts without waiting. */
  async function move(targets: readonly (Offset | undefined)[], { steps = 10, isThrow = false } = {}) {
    const from = fingers
    for (let step = 1; step <= steps; step++) {
      fingers = from.map(({ id, x, y }, index) => {
        const [toX, toY] = targets[index] ?? [x, y]
        return { id, x: x + ((toX - x) * step) / steps, y: y + ((toY - y) * step) / steps }
      })
      await dispatch('touchMove', fingers)
    }
    // The page hears of a move only with its next frame, or with the lift.
    if (!isThrow) await new Promise(onNextFrame)
  }

  /** Lifts that finger, or all. */
  async function lift(index?: number) {
    await dispatch('touchEnd', index === undefined ? fingers.splice(0) : fingers.splice(index, 1))
  }

  /** The system takes the touch away, as an incoming call does. */
  async function cancel() {
    if (fingers.splice(0).length > 0) await dispatch('touchCancel', [])
  }

  // A finger that a failed test left down would spoil the next one.
  onTestFinished(cancel)
  return { down, move, lift, cancel }
}

/**
 * For a gesture in which the pointer never rests. Each of its steps is a message to the browser, and on a busy machine
 * the half second of a long press can pass between two of them.
 */
export async function withoutRest(gesture: () => Promise<unknown>): Promise<void> {
  const swallow = (longPress: Event) => {
    longPress.preventDefault()
    longPress.stopImmediatePropagation()
  }
  addEventListener('contextmenu', swallow, true)
  await gesture().finally(() => removeEventListener('contextmenu', swallow, true))
}

export async function tapWithFinger(element: Element, at: Offset = [0, 0]): Promise<void> {
  // The first command opens the way to the browser, and a second one could overtake it.
  await send('Input.setIgnoreInputEvents', { ignore: false })
  const fingers = fingersOn(element)
  // Sent together: the browser itself makes no tap of a touch that lasts.
  await withoutRest(() => Promise.all([fingers.down(at), fingers.lift()]))
}

/** Two fingers side by side around the middle of `element`, from one distance to another. */
export async function pinch(element: Element, fromPx: number, toPx: number): Promise<void> {
  const fingers = fingersOn(element)
  await withoutRest(async () => {
    await fingers.down([-fromPx / 2, 0])
    await fingers.down([fromPx / 2, 0])
    await fingers.move([
      [-toPx / 2, 0],
      [toPx / 2, 0],
    ])
  })
  await fingers.lift()
}
