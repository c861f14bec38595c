import { expect, onTestFinished, test } from 'vitest'
import { toneMicrophone } from '~/testing/device'
import { camera } from './camera'
import { prepareMp4Recorder } from './mp4_recorder'
import { videos } from './videos'

declare const MediaStreamTrackGenerator: new (init: {
  kind: 'video'
}) => MediaStreamVideoTrack & { writable: WritableStream<VideoFrame> }

test('a recording ended late stays within its limit, and frames that lie on their side come out upright', async () => {
  const device = await navigator.mediaDevices.getUserMedia({ audio: true })
  onTestFinished(() => camera.close(device))
  const picture = new MediaStreamTrackGenerator({ kind: 'video' })
  const recorder = await prepareMp4Recorder(new MediaStream([picture, ...device.getAudioTracks()]))
  onTestFinished(recorder.close)
  const recording = await recorder.start(1)

  const canvas = new OffscreenCanvas(320, 180)
  canvas.getContext('2d')?.fillRect(0, 0, 160, 180)
  const writer = picture.writable.getWriter()
  for (let index = 0; index < 40; index++) {
    await writer.write(new VideoFrame(canvas, { timestamp: index * 50_000, rotation: 90 } as VideoFrameInit))
    await new Promise(resolve => setTimeout(resolve, 50))
  }
  const take = await recording.finish()

  expect(await videos.durationMs(take)).toBeLessThan(1200)
  const video = Object.assign(document.createElement('video'), { src: URL.createObjectURL(take) })
  await expect.poll(() => [video.videoWidth, video.videoHeight]).toEqual([180, 320])
})

test('nothing that is said while the page is busy is lost', async () => {
  const { room, microphone } = toneMicrophone()
  const device = await navigator.mediaDevices.getUserMedia({ video: { width: 320, height: 180 } })
  onTestFinished(() => camera.close(device))
  const recorder = await prepareMp4Recorder(new MediaStream([...device.getTracks(), ...microphone.stream.getTracks()]))
  onTestFinished(recorder.close)
  const recording = await recorder.start(40)
  const speakFor = (seconds: number) => {
    const end = room.currentTime + seconds
    return expect.poll(() => room.currentTime).toBeGreaterThan(end)
  }

  await speakFor(1)
  for (const busyUntil = room.currentTime + 2; room.currentTime < busyUntil; );
  await speakFor(0.5)
  const sound = await room.decodeAudioData(await (await recording.finish()).arrayBuffer())

  // Half of a tone's samples lie above 0.7 of its height.
  const loudSeconds = sound.getChannelData(0).filter(sample => Math.abs(sample) > 0.7).length / sound.sampleRate
  expect(loudSeconds * 2).toBeGreaterThan(2.2)
})
