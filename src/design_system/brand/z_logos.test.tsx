import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { setTextScale, withMotion } from '~/testing/device'
import { ZKeyLoader } from './z_key_loader'
import { ZPlatformLogo } from './z_platform_logo'
import { ZolvaneLogo } from './zolvane_logo'

test.each([1, 2])('at text scale %d the tagline spans the name and the logo keeps its height', async scale => {
  const { container } = await render(<ZolvaneLogo height={76} />)
  setTextScale(scale)
  await document.fonts.ready
  const box = (selector: string) => (container.querySelector(selector) as Element).getBoundingClientRect()
  await expect.poll(() => Math.abs(box('span').width - box('span + div span').width)).toBeLessThan(1.5)
  // The precision of -0.3 digits allows a difference of one pixel.
  await expect.poll(() => box('[dir=ltr]').height).toBeCloseTo(76, -0.3)
})

test('a platform logo is announced by its name, unless its label is empty', async () => {
  await render(
    <>
      <ZPlatformLogo platform="telegram" size={20} />
      <ZPlatformLogo platform="bale" size={20} semanticLabel="" />
    </>,
  )
  await expect.element(page.getByRole('img')).toHaveAccessibleName('تلگرام')
})

test('the key loader stands still under reduced motion, and moves otherwise', async () => {
  const still = await render(<ZKeyLoader size={112} message="a" />)
  expect(still.container.getAnimations({ subtree: true })).toEqual([])
  await withMotion()
  const moving = await render(<ZKeyLoader size={112} message="b" />)
  expect(moving.container.getAnimations({ subtree: true })).not.toEqual([])
})
