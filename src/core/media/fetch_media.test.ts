import { expect, test, vi } from 'vitest'
import { TransportError } from '~/platform/network/http'
import { demoContainer } from '~/testing/demo_container'
import { uploadsOf } from '../../../server/seeds/media'
import { apiClientProvider } from '../network/api_client_provider'
import { AppException } from '../network/api_error'
import { fetchMediaProvider } from './fetch_media'

const PATH = '/media/uploads/abcdefghijklmnopqrstuvwxyz.mp4'

function open(content = 'film') {
  const { container, server } = demoContainer()
  uploadsOf(server.demo).set(PATH, new Blob([content], { type: 'video/mp4' }))
  const { calls } = vi.spyOn(server, 'fetch').mock
  const sent = () => calls.map(([{ url, headers }]) => [new URL(url).host, headers.has('authorization')])
  return { fetchMedia: container.read(fetchMediaProvider), client: container.read(apiClientProvider), sent }
}

test('a file is fetched without the token, and a download with the token never leaves our host', async () => {
  const { fetchMedia, client, sent } = open()
  const file = await fetchMedia(PATH)
  expect([file.type, await file.text()]).toEqual(['video/mp4', 'film'])
  await fetchMedia(`https://cdn.example${PATH}`)
  expect(await (await client.download(PATH, { isFromOrigin: true })).text()).toBe('film')
  for (const path of ['/\\evil.test/a.mp4', '/\t/evil.test/a.mp4', '@evil.test/a.mp4'])
    await expect(client.download(path, { isFromOrigin: true })).rejects.toMatchObject({ statusCode: 404 })
  expect(sent()).toEqual([['demo.test', false], ['cdn.example', false], ...Array(4).fill(['demo.test', true])])
})

test.each(['//evil.test/a.mp4', 'a.mp4', 'javascript:1', ''])('the link "%s" is refused without a call', async link => {
  const { fetchMedia, sent } = open()
  await expect(fetchMedia(link)).rejects.toThrow(AppException)
  expect(sent()).toEqual([])
})

test.each(['', '<!DOCTYPE html><title>Filtered</title>'])('the reply "%s" is not taken for a file', async content => {
  await expect(open(content).fetchMedia(PATH)).rejects.toThrow(TransportError)
})

test('a fetch ends when its signal is aborted', async () => {
  const stop = new AbortController()
  const file = open().fetchMedia(PATH, { signal: stop.signal })
  stop.abort()
  await expect(file).rejects.toMatchObject({ name: 'AbortError' })
})
