import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { videos } from '~/platform/media/videos'
import { BARE } from '~/testing/blank_routes'
import { openComponent } from '~/testing/open_app'
import { pickNext } from '~/testing/pick_file'
import { sampleVideo } from '../../../server/seeds/media'
import type { MediaKind } from './media_rules'
import { MediaUploadTile } from './media_upload_tile'

const VIDEO = new File([sampleVideo()], 'intro.mp4')

async function openTile(kind: MediaKind, enabled = true) {
  const onChanged = vi.fn()
  const onBusyChanged = vi.fn()
  const app = await openComponent(function Form() {
    const [value, setValue] = useState('')
    const [typed, setTyped] = useState('')
    const change = (url: string) => {
      onChanged(url, typed)
      setValue(url)
    }
    return (
      <main>
        <input value={typed} onChange={event => setTyped(event.target.value)} />
        <MediaUploadTile
          {...{ kind, value, enabled, onBusyChanged }}
          title="معرفی"
          subtitle=""
          name=""
          onChanged={change}
        />
      </main>
    )
  })
  const button = (name: string | RegExp) => app.screen.getByRole('button', { name })
  async function choose(file: File | null, source = 'گالری') {
    const input = pickNext(file)
    await button(/انتخاب|تغییر/).click()
    await button(source).click()
    return input
  }
  return { ...app, button, choose, onChanged, onBusyChanged, error: app.screen.getByTestId('media-error') }
}

test('the tile shows the progress, calls the newest callback, and removes a video without a call', async () => {
  const { server, screen, button, choose, onChanged, onBusyChanged } = await openTile('video')
  const held = server.switches.holdNext('POST /media')
  const input = await choose(VIDEO, 'دوربین')
  expect([input.accept, input.getAttribute('capture')]).toEqual(['video/*', 'environment'])
  await expect.element(screen.getByRole('progressbar', { name: 'معرفی' })).toHaveAttribute('aria-valuenow', '50')
  await expect.element(button('انتخاب ویدیو')).not.toBeInTheDocument()
  await screen.getByRole('textbox').fill('typed meanwhile')
  held.release()

  await expect.element(screen.getByText('رسانه بارگذاری شد')).toBeVisible()
  expect(onChanged.mock.calls).toEqual([[expect.stringMatching(/^\/media\/uploads\//), 'typed meanwhile']])
  expect(onBusyChanged.mock.calls).toEqual([[true], [false]])
  await button('حذف ویدیو').click()
  await expect.element(button('انتخاب ویدیو')).toBeVisible()
  expect(server.received().filter(call => call.method !== 'GET')).toHaveLength(1)
})

test("the tile is busy from the pick on, so that no form is saved while the video's length is read", async () => {
  const { screen, button, choose, onBusyChanged } = await openTile('video')
  const length = Promise.withResolvers<number>()
  vi.spyOn(videos, 'durationMs').mockReturnValue(length.promise)
  await choose(VIDEO)
  await expect.element(screen.getByRole('progressbar', { name: 'معرفی' })).toBeVisible()
  expect(onBusyChanged.mock.calls).toEqual([[true]])
  length.resolve(2000)
  await expect.element(button('حذف ویدیو')).toBeVisible()
  expect(onBusyChanged.mock.calls).toEqual([[true], [false]])
})

test('a retry sends the same file without a new pick, also after a cancelled one', async () => {
  const { server, button, choose, error } = await openTile('video')
  server.switches.failNext('POST /media', { status: 503, message: 'سرور شلوغ است' })
  await choose(VIDEO)
  await expect.element(error).toHaveTextContent('سرور شلوغ است')
  await choose(null)
  await button('تلاش دوباره').click()
  await expect.element(button('حذف ویدیو')).toBeVisible()
  await expect.element(error).not.toBeInTheDocument()
  expect(server.received('POST /media')).toHaveLength(2)
})

test.each([
  ['video', 'a.mov', 'ویدیوی معرفی باید MP4 باشد.'],
  ['video', 'broken.mp4', 'این ویدیو خوانده نشد؛ فایل MP4 دیگری را انتخاب کنید.'],
  ['image', 'broken.gif', 'این عکس خوانده نشد'],
] as const)('the %s "%s" is refused with a message, and no retry is offered', async (kind, name, message) => {
  const { button, choose, error, onBusyChanged } = await openTile(kind)
  await choose(new File(['nonsense'], name))
  await expect.element(error).toHaveTextContent(message)
  await expect.element(button('تلاش دوباره')).not.toBeInTheDocument()
  expect(onBusyChanged.mock.lastCall).not.toEqual([true])
})

test('a tile that is removed during an upload reports only that it is no longer busy', async () => {
  const { server, screen, nav, choose, onChanged, onBusyChanged } = await openTile('video')
  const held = server.switches.holdNext('POST /media')
  await choose(VIDEO)
  await held.reached
  nav.go(BARE)
  await expect.element(screen.getByRole('textbox', { includeHidden: true })).not.toBeInTheDocument()
  held.release()
  await expect.poll(() => onBusyChanged.mock.calls).toEqual([[true], [false]])
  expect(onChanged).not.toHaveBeenCalled()
})

test('no upload can start while the form is being saved', async () => {
  const { button } = await openTile('image', false)
  await expect.element(button('انتخاب عکس')).toBeDisabled()
})
