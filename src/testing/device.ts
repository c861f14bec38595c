import { onTestFinished } from 'vitest'
import { cdp, page } from 'vitest/browser'

const send = (method: string, parameters: object) =>
  (cdp() as { send(method: string, parameters: object): Promise<unknown> }).send(method, parameters)

/** Tests run with reduced motion; this switches motion on for the present test. */
export async function withMotion(): Promise<void> {
  const emulate = (value: string) =>
    send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-reduced-motion', value }] })
  await emulate('no-preference')
  onTestFinished(async () => {
    await emulate('reduce')
  })
}

/** For the present test, the page is as short as the phone's keyboard leaves it. */
export async function withKeyboard(): Promise<void> {
  const [width, height] = [innerWidth, innerHeight]
  await page.viewport(width, 400)
  onTestFinished(() => page.viewport(width, height))
}

export function setTextScale(scale: number): void {
  document.documentElement.style.fontSize = `${16 * scale}px`
}

interface SwipeOptions {
  shouldLift?: boolean
  steps?: number
  /** The finger rests until this has ended. */
  afterTouch?: () => Promise<unknown>
}

/** A real finger: down on the middle of `element`, along (`dx`, `dy`), and up unless `shouldLift` is false. */
export async function swipe(element: Element, dx: number, dy: number, options: SwipeOptions = {}) {
  const { shouldLift = true, steps = 10, afterTouch } = options
  // The test's page is a frame of the runner's, which may be scaled.
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect(0, 0, innerWidth, innerHeight)
  const scale = frame.width / innerWidth
  const { left, top, width, height } = element.getBoundingClientRect()
  const touch = (type: string, part: number) =>
    send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [
        {
          x: frame.left + (left + width / 2 + dx * part) * scale,
          y: frame.top + (top + height / 2 + dy * part) * scale,
        },
      ],
    })
  const lift = () => send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await touch('touchStart', 0)
  await afterTouch?.()
  for (let step = 1; step <= steps; step++) await touch('touchMove', step / steps)
  if (shouldLift) await lift()
  return { lift }
}
