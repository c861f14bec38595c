import { expect, test, vi } from 'vitest'
import { createServer } from './app'
import { startJob } from './jobs'
import { MINUTE_MS } from './store'

function open() {
  const server = createServer()
  const call = (path = '/app/config', body?: unknown[]) =>
    server.fetch(new Request(`http://demo.test/v1${path}`, body && { method: 'POST', body: JSON.stringify(body) }))
  const start = (kind = 'video') => {
    const effects = { onDone: vi.fn(), onFailed: vi.fn() }
    return { ...effects, job: startJob(server.demo, { kind, queuedMs: MINUTE_MS, runningMs: MINUTE_MS, ...effects }) }
  }
  return { switches: server.switches, call, start }
}

test('a job ages with the clock, and its effect runs once, at the next call of any route', async () => {
  const { switches, call, start } = open()
  const { job, onDone } = start()
  expect(job.stage).toBe('queued')
  switches.advanceClock(MINUTE_MS)
  await call()
  expect(job.stage).toBe('running')
  switches.advanceClock(MINUTE_MS)
  expect(job.stage).toBe('running')
  await call()
  await call()
  expect([job.stage, job.progress]).toEqual(['done', 1])
  expect(onDone).toHaveBeenCalledOnce()
})

test('`finishJobs` ends held jobs, `failNextJob` fails one job of its kind, and a cancelled job has no effect', async () => {
  const { switches, call, start } = open()
  switches.holdJobs()
  await call('/demo/switches/failNextJob', ['portrait'])
  const [video, failing, next, cancelled] = [start(), start('portrait'), start('portrait'), start()] as const
  cancelled.job.cancel()
  switches.advanceClock(3 * MINUTE_MS)
  await call()
  expect(video.job.stage).toBe('running')
  switches.finishJobs()
  expect([video, failing, next].map(({ job }) => job.stage)).toEqual(['done', 'failed', 'done'])
  expect([failing.onFailed, failing.onDone, cancelled.onDone].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 0])
})
