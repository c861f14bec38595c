import { expect, test } from 'vitest'
import { demoContainer } from '~/testing/demo_container'
import { pickNext } from '~/testing/pick_file'
import { photoPath } from '../../../../server/seeds/files'
import { SAMPLE_VIDEO_PATH } from '../../../../server/seeds/media'
import { pickMask, videoSeconds } from './post_ai_media'

test('a large mask keeps its size and its transparent place', async () => {
  const [width, height] = [1400, 900]
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D
  const noise = Uint8ClampedArray.from({ length: width * height * 4 }, (_, n) =>
    n % 4 < 3 ? Math.random() * 255 : 255,
  )
  context.putImageData(new ImageData(noise, width), 0, 0)
  context.clearRect(600, 600, 200, 200)
  const picked = new File([await canvas.convertToBlob()], 'floor.png')
  expect(picked.size).toBeGreaterThan(2 ** 21)

  void pickNext(picked)
  const mask = (await pickMask()) as File
  const bitmap = await createImageBitmap(mask)
  context.reset()
  context.drawImage(bitmap, 0, 0)
  const alphaAt = (x: number) => context.getImageData(x, 700, 1, 1).data[3]
  expect([mask.type, bitmap.width, bitmap.height, alphaAt(599), alphaAt(600)]).toEqual([
    'image/png',
    width,
    height,
    255,
    0,
  ])
})

test('a mask without a clear area is refused', async () => {
  void pickNext(new File([await (await fetch(photoPath(0))).blob()], 'room.jpg'))
  await expect(pickMask()).rejects.toThrow('ناحیهٔ شفاف ندارد')
})

test('a video is measured, and a missing one fails', async () => {
  const { container } = demoContainer()
  const { signal } = new AbortController()
  expect(await videoSeconds(container, SAMPLE_VIDEO_PATH, signal)).toBe(4)
  await expect(videoSeconds(container, '/media/uploads/none.mp4', signal)).rejects.toThrow()
})
