import { expect } from '../phone.mjs'

/**
 * A call that goes through the worker can be lost with a page that is reloaded or closed. That happens only now and
 * then, so the worker is asked what it has heard.
 */
export async function callsGoAroundWorker({ page, server }) {
  const [worker] = page.context().serviceWorkers()
  await worker.evaluate(() => {
    self.heard = []
    self.addEventListener('fetch', ({ request }) =>
      self.heard.push(`${request.method} ${new URL(request.url).pathname}`),
    )
  })
  // Under another name the server stands for one on a host of its own.
  const otherOrigin = server.origin.replace('127.0.0.1', 'localhost')
  await page.evaluate(async otherOrigin => {
    await fetch('/v1/app/config', { cache: 'no-store' })
    await fetch(`${otherOrigin}/v1/demo/switches/holdJobs`, { method: 'POST', body: '[]', mode: 'no-cors' })
    await fetch('/more')
  }, otherOrigin)
  const heard = await worker.evaluate(() => self.heard)
  expect(heard, 'what is no call to the server').toContain('GET /more')
  expect(heard.filter(call => call.includes(' /v1/'))).toEqual([])
}
