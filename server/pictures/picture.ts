import { repeatableChance } from '../store'
import { facade, land, shop, villa } from './outdoors'
import { bedroom, kitchen, livingRoom, office } from './rooms'
import { HEIGHT, SHADES, WIDTH } from './shapes'

const SCENES = { living: livingRoom, facade, kitchen, bedroom, villa, office, shop, land }
export type Scene = keyof typeof SCENES

const HOME_SCENES: Scene[] = ['living', 'facade', 'kitchen', 'bedroom', 'living']

/** The address of picture number `n`. Without a scene, numbers in a row walk through an apartment. */
export function picturePath(n: number, scene = HOME_SCENES[n % HOME_SCENES.length] as Scene): string {
  return `/media/pictures/${scene}-${n}.svg`
}

/** The picture behind an address of `picturePath`, or null. It follows from the address alone. */
export function pictureAt(path: string): Blob | null {
  const [, scene = '', n] = /^\/media\/pictures\/([a-z]+)-(\d{1,15})\.svg$/.exec(path) ?? []
  if (!Object.hasOwn(SCENES, scene)) return null
  return new Blob([drawPicture(Number(n), scene as Scene)], { type: 'image/svg+xml' })
}

/** An SVG of 1200 × 800, the same for the same number. */
export function drawPicture(n: number, scene: Scene): string {
  // The generator starts alike for neighbouring seeds, so the number is scattered first.
  const chance = repeatableChance(Math.floor(Math.abs(Math.sin(n + scene.length / 7)) * 2 ** 40) % 2 ** 32)
  const mirror = chance.oneOf(['', ` transform="matrix(-1 0 0 1 ${WIDTH} 0)"`])
  const size = `width="${WIDTH}" height="${HEIGHT}" viewBox="0 0 ${WIDTH} ${HEIGHT}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${SHADES}<g${mirror}>${SCENES[scene](chance).join('')}</g></svg>`
}
