import { expect, test, vi } from 'vitest'
import { share } from '~/platform/device/share'
import { readSeededFile } from '../../../../server/read_file'
import { videoPath } from '../../../../server/seeds/files'
import { videoQuoteProvider } from '../data/video_api'
import { ContentJob } from '../domain/video_models'
import { openLibrary } from './library_testing'

const ready = (id: string, url = videoPath('tip')) => ContentJob.fromJson({ id, status: 'done', video_url: url })

test.each(['poll', 'refresh'] as const)('the answer of an earlier %s does not wipe out a new order', async ask => {
  const { library, form, server, jobs } = await openLibrary()
  const held = server.switches.holdNext('GET /content/jobs')
  const asked = library[ask]()
  await held.reached
  await form.submit(12)
  held.release()
  await asked
  expect(jobs()[0]).toMatchObject({ kind: 'listing', status: 'queued' })
})

test('a poll does not restart a slow price request, and a failed poll keeps the list without an error', async () => {
  const { library, server, container, jobs, toasts } = await openLibrary()
  const before = jobs()
  server.switches.raiseCreditCosts(3)
  const held = server.switches.holdNext('GET /content/video-quote')
  await library.poll()
  await held.reached
  server.switches.failNext('GET /content/jobs')
  await library.poll()
  held.release()
  expect(await container.read(videoQuoteProvider.future)).toMatchObject({ credits: 15 })
  expect(server.received('GET /content/video-quote')).toHaveLength(2)
  expect([jobs(), toasts]).toEqual([before, []])
})

test.each(['poll', 'refresh'] as const)('a %s that sees a job fail shows the returned credits', async ask => {
  const { library, form, server, credits } = await openLibrary()
  const before = await credits()
  server.switches.failNextJob('video')
  await form.submit(12)
  expect(await credits()).toBe(before - 12)
  server.switches.finishJobs()
  await library[ask]()
  expect(await credits()).toBe(before)
})

test('a video is saved only once and unchanged, even if the agent leaves the page', async () => {
  const { library, leavePage, toasts } = await openLibrary()
  const save = vi.spyOn(share, 'save').mockImplementation(() => {})
  const saves = [library.save(ready('a/b:c')), library.save(ready('a/b:c')), library.save(ready('other'))]
  leavePage()
  await Promise.all(saves)
  const files = save.mock.calls.map(([file]) => file)
  expect(files.map(file => file.name).sort()).toEqual(['content-video-a_b_c.mp4', 'content-video-other.mp4'])
  const [saved, served] = [files[0], await readSeededFile(videoPath('tip'))].map(file =>
    new Response(file).arrayBuffer(),
  )
  expect(Buffer.from((await saved) as ArrayBuffer).equals(Buffer.from((await served) as ArrayBuffer))).toBe(true)
  expect(toasts).toHaveLength(2)
})

test.each([
  ['https://evil.test/a.mp4', 'نشانی ویدیو معتبر نیست.'],
  ['//evil.test/a.mp4', 'نشانی ویدیو معتبر نیست.'],
  ['media/a.mp4', 'نشانی ویدیو معتبر نیست.'],
  ['/\\evil.test/a.mp4', 'دریافت ویدیو انجام نشد.'],
  ['/\t/evil.test/a.mp4', 'دریافت ویدیو انجام نشد.'],
  ['/media/uploads/gone.mp4', 'دریافت ویدیو انجام نشد.'],
])('a video at %j is not saved, and the token is sent to no other host', async (url, message) => {
  const { library, server, toasts } = await openLibrary()
  const sent = vi.spyOn(server, 'fetch')
  await library.save(ready('a', url))
  expect([toasts, library.state.busyIds]).toEqual([[message], []])
  expect(sent.mock.calls.filter(([request]) => new URL(request.url).host !== 'demo.test')).toEqual([])
})
