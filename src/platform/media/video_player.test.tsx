import { expect, onTestFinished, test } from 'vitest'
import { SAMPLE_VIDEO_PATH } from '../../../server/seeds/media'
import { lifecycle } from '../device/lifecycle'
import { type VideoOptions, VideoPlayer } from './video_player'

function open(url: string, options?: VideoOptions) {
  const player = new VideoPlayer(url, options)
  const video = document.createElement('video')
  onTestFinished(player.attach(video))
  return { player, video, state: () => expect.poll(() => player.state) }
}

test('seeks in a video of the server, and starts over after its end', async () => {
  const { player, video, state } = open(SAMPLE_VIDEO_PATH)
  await state().toMatchObject({ status: 'ready', isPlaying: false, durationMs: 4000 })
  player.seek(3900)
  await state().toMatchObject({ positionMs: 3900 })
  player.toggle()
  await state().toMatchObject({ isPlaying: false, isEnded: true, positionMs: 4000 })
  // The browser pauses the video a few milliseconds after its end. Until then, `toggle` would only pause it.
  await expect.poll(() => video.paused).toBe(true)
  const restart = new Promise<number>(resolve =>
    player.subscribe(() => player.state.isPlaying && resolve(player.state.positionMs)),
  )
  player.toggle()
  expect(await restart).toBeLessThan(3900)
})

test('a missing video fails, and a reload goes through loading again', async () => {
  const { player, state } = open('/media/uploads/missing.mp4')
  await state().toMatchObject({ status: 'failed', error: expect.any(Error) })
  const statuses = new Set<string>()
  player.subscribe(() => statuses.add(player.state.status))
  player.reload()
  await expect.poll(() => [...statuses]).toEqual(['loading', 'failed'])
})

test.each([true, false])(
  'leaving the app pauses a playing video, and the return to the app plays it again: %s',
  async resumesOnReturn => {
    const { player, video, state } = open(SAMPLE_VIDEO_PATH, { isMuted: true, autoplay: true, resumesOnReturn })
    onTestFinished(() => lifecycle.report('resumed'))
    video.loop = true
    await state().toMatchObject({ isPlaying: true, isMuted: true })
    lifecycle.report('hidden')
    expect(video.paused).toBe(true)
    lifecycle.report('resumed')
    expect(video.paused).toBe(!resumesOnReturn)

    player.pause()
    lifecycle.report('hidden')
    lifecycle.report('resumed')
    expect(video.paused).toBe(true)
  },
)
