import { expect, test } from 'vitest'
import { portraitFile } from './portrait_file'

test.each([
  ['https://a.test/x/face.webp?sig=1', '', 'zolvane-face.webp', 'image/webp'],
  ['https://a.test/x/7f3', 'image/png', 'zolvane-7f3.png', 'image/png'],
  ['https://a.test/', 'application/octet-stream', 'zolvane-portrait.jpg', 'image/jpeg'],
])('%s is shared under a name and a type that a share sheet takes', (url, sentType, name, type) => {
  expect(portraitFile(url, new Blob(['x'], { type: sentType }))).toMatchObject({ name, type })
})
