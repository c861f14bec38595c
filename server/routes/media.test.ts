import { expect, test } from 'vitest'
import { sendMedia } from '~/core/media/send_media'
import { apiClientProvider } from '~/core/network/api_client_provider'
import { demoContainer } from '~/testing/demo_container'
import { createServer, type DemoServer } from '../app'
import { SEEDED_FILES } from '../seeds/files'
import { SAMPLE_VIDEO_PATH, sampleVideo } from '../seeds/media'

const JPEG_HEAD = Uint8Array.of(0xff, 0xd8, 0xff)
const get = (server: DemoServer, path: string | null, headers = {}) =>
  server.fetch(new Request(`http://demo.test${path}`, { headers }))

test('an upload gets its name and type from the server, by its content, and is served without a token', async () => {
  const { container, server } = demoContainer()
  const file = new File([JPEG_HEAD, '<script>'], '../page.html', { type: 'text/html' })
  const url = await sendMedia(container.read(apiClientProvider), file)
  expect(url).toMatch(/^\/media\/uploads\/[0-9a-z]{26}\.jpg$/)
  const reply = await get(server, url)
  expect(reply.headers.get('content-type')).toBe('image/jpeg')
  expect(reply.headers.get('x-content-type-options')).toBe('nosniff')
  expect(await reply.arrayBuffer()).toEqual(await file.arrayBuffer())
})

test.each([
  ['a page named as a photo', 'main', ['<html>'], 422],
  ['a sound for a profile', 'main', ['OggS'], 422],
  ['a photo one byte over 2 MiB', 'main', [JPEG_HEAD, new Uint8Array(2 * 1024 * 1024 - 2)], 413],
  ['a photo without a session', null, [JPEG_HEAD], 401],
  ['a photo of a paused account', 'paused', [JPEG_HEAD], 403],
] as const)('refuses to store %s', async (_, as, parts, statusCode) => {
  const client = demoContainer({ as }).container.read(apiClientProvider)
  await expect(sendMedia(client, new File([...parts], 'photo.jpg'))).rejects.toMatchObject({ statusCode })
})

test.each([
  ['ID3\x04', '', 'mp3'],
  ['RIFF0000WAVE', '', 'wav'],
  ['OggS', '', 'ogg'],
  ['0000ftypM4A ', '', 'm4a'],
  ['0000ftypisom', 'audio/mp4', 'm4a'],
  ['0000ftypisom', 'audio/mpeg', 'mp4'],
])('a file for a post that begins with %j and is sent as "%s" is stored as %s', async (head, type, extension) => {
  const { server, account } = demoContainer()
  const body = new FormData()
  body.set('file', new File([head], 'voice', { type }))
  body.set('purpose', 'post')
  const headers = { authorization: `Bearer ${server.demo.sessions.open(account.id).access_token}` }
  const reply = await server.fetch(new Request('http://demo.test/v1/media', { method: 'POST', headers, body }))
  expect((await reply.json()).data.url.split('.')[1]).toBe(extension)
})

const { size } = sampleVideo()
test.each([
  ['bytes=4-7', 206, `bytes 4-7/${size}`, 4],
  ['bytes=100-', 206, `bytes 100-${size - 1}/${size}`, size - 100],
  ['bytes=-10', 206, `bytes ${size - 10}-${size - 1}/${size}`, 10],
  ['bytes=0-99999999', 206, `bytes 0-${size - 1}/${size}`, size],
  [`bytes=${size}-`, 416, `bytes */${size}`, 0],
  ['bytes=7-4', 200, null, size],
])('a request for the range "%s" is answered with status %i', async (range, status, contentRange, length) => {
  const reply = await get(createServer(), SAMPLE_VIDEO_PATH, { range })
  const { byteLength } = await reply.arrayBuffer()
  expect([reply.status, reply.headers.get('content-range'), byteLength]).toEqual([status, contentRange, length])
})

test('every seeded file can be downloaded, under a path like that of an upload or of the video library', async () => {
  const server = createServer()
  for (const path of SEEDED_FILES.keys()) {
    expect(path).toMatch(/^\/(video-library\/|media\/uploads\/[0-9a-z]{26}\.\w{3}$)/)
    const reply = await get(server, path)
    expect([path, reply.status, (await reply.blob()).size > 0]).toEqual([path, 200, true])
  }
  expect((await get(server, '/video-library/..%2Fapp.ts')).status).toBe(404)
})
