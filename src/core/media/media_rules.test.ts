import { expect, test } from 'vitest'
import { compressionPlan } from './compression_plan'
import { mediaPreviewUrl } from './media_preview_url'
import { mimeFromPath, validateMediaUpload } from './media_rules'

test.each([
  ['/files/1/IMG.2024.JPG', 'image/jpeg'],
  ['/files/1/clip.mov', 'video/quicktime'],
  ['/files/a.png/photo', 'application/octet-stream'],
  ['/files/1/a.constructor', 'application/octet-stream'],
])('the type of %s is %s', (path, mime) => expect(mimeFromPath(path)).toBe(mime))

test.each([
  ['image/png', 2_097_152],
  ['video/mp4', 209_715_200],
])('%s may have %i bytes, and not one more', (mime, limit) => {
  expect(validateMediaUpload(mime, limit)).toBeNull()
  expect(validateMediaUpload(mime, limit + 1)).toContain('مگابایت')
})

test.each([
  [4000, 3000, '2400×1800 1800×1350 1350×1013 1013×760 760×570'],
  [800, 600, '800×600 800×600 800×600 800×600 760×570'],
  [2, 9000, '1×2400 1×1800 1×1350 1×1013 1×760'],
])('a picture of %i × %i is tried at %s, each in three qualities', (width, height, sizes) => {
  const attempts = compressionPlan(width, height).map(step => `${step.width}×${step.height}@${step.quality}`)
  expect(attempts).toEqual(sizes.split(' ').flatMap(size => [`${size}@88`, `${size}@80`, `${size}@70`]))
})

test.each([
  ['/media/a.jpg', 'https://api.example:8443/media/a.jpg'],
  ['/\\evil.example/x', 'https://api.example:8443/\\evil.example/x'],
  ['//evil.example/x', null],
  ['https://cdn.example/a.jpg', null],
  ['', null],
  [null, null],
])('the preview of %s is %s', (path, url) => expect(mediaPreviewUrl(path, 'https://api.example:8443/v1')).toBe(url))
