import { type ComponentProps, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { lifecycle } from '~/platform/device/lifecycle'
import { usePage } from '~/platform/navigation/page'
import { Poll, type Tick, usePoll } from '~/platform/state/poll'
import { openComponent } from '~/testing/open_app'
import IconDelete from '~icons/ic/round-delete-outline'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] }))
afterEach(() => {
  vi.useRealTimers()
  lifecycle.report('resumed')
})

test('a poll rests in the background, ticks on resume without counting it, and never overlaps a slow tick', async () => {
  const ticks: Tick[] = []
  let work: Promise<void> | undefined
  const onTick = (tick: Tick) => ticks.push(tick) && work
  const stop = new Poll().start(onTick, { everyMs: 1000, ticksOnResume: true })
  vi.advanceTimersByTime(1000)
  lifecycle.report('hidden')
  vi.advanceTimersByTime(5000)
  lifecycle.report('resumed')
  work = Promise.resolve()
  vi.advanceTimersByTime(3000)
  await vi.advanceTimersByTimeAsync(0)
  await vi.advanceTimersByTimeAsync(1000)
  stop()
  vi.advanceTimersByTime(1000)
  expect(ticks.map(({ count, isResume }) => (isResume ? 'resume' : count))).toEqual([1, 'resume', 2, 3])
})

test('after a slow tick the poll rests for its whole interval', async () => {
  const slow = Promise.withResolvers<void>()
  const onTick = vi.fn(() => slow.promise)
  const stop = new Poll().start(onTick, { everyMs: 1000 })
  vi.advanceTimersByTime(1700)
  slow.resolve()
  await vi.advanceTimersByTimeAsync(999)
  expect(onTick).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(onTick).toHaveBeenCalledTimes(2)
  stop()
})

function Polling({ during, seen }: { during: 'visible' | 'current' | 'open'; seen: number[] }) {
  const [taps, setTaps] = useState(0)
  const { visible, current } = usePage()
  usePoll(() => seen.push(taps), { everyMs: 1000, during })
  return (
    <button type="button" data-testid="poll" onClick={() => setTaps(taps + 1)}>
      {`${taps} ${visible} ${current}`}
    </button>
  )
}

test.for<[ComponentProps<typeof Polling>['during'], number[]]>([
  ['current', [1]],
  ['visible', [1, 1]],
  ['open', [1, 1, 1]],
])(
  'a poll that runs while its page is %s outlasts a redraw, and always calls the newest callback',
  async ([during, all]) => {
    const seen: number[] = []
    const { nav, screen } = await openComponent(() => <Polling during={during} seen={seen} />)
    const poll = screen.getByTestId('poll')
    const passWhen = async (state: string, ms: number) => {
      await expect.element(poll).toHaveTextContent(state)
      vi.advanceTimersByTime(ms)
    }
    await passWhen('0 true true', 600)
    await poll.click()
    await passWhen('1 true true', 400)
    void showZConfirm(nav, { icon: IconDelete, title: 'حذف', body: 'حذف شود؟', confirmLabel: 'حذف' })
    await passWhen('1 true false', 1000)
    void nav.push('/account/security')
    await passWhen('1 false false', 1000)
    expect(seen).toEqual(all)
  },
)
