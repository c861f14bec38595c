import { expect, test } from 'vitest'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import { openComponent } from '~/testing/open_app'
import { SAMPLE_VIDEO_PATH } from '../../../server/seeds/media'
import { VideoPreview } from './video_preview'

test('the inline player has its video’s shape, waits for a tap, and pauses when a sheet opens over it', async () => {
  const { nav, screen } = await openComponent(() => <VideoPreview url={SAMPLE_VIDEO_PATH} />)
  await screen.getByRole('button', { name: 'پخش' }).click()
  const video = document.querySelector('video') as HTMLVideoElement
  expect(video.offsetWidth / video.offsetHeight).toBeCloseTo(video.videoWidth / video.videoHeight, 1)
  video.loop = true
  await expect.poll(() => [video.paused, video.muted]).toEqual([false, false])
  void showZSheet(nav, () => null)
  await expect.poll(() => video.paused).toBe(true)
})
