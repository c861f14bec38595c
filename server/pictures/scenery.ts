import { at, box, type Chance, DARKER, GLOW, HAZE, LIGHTER, line, oval, repeat, shape, WIDTH } from './shapes'

const SKIES = ['#6fb1e4', '#8cc4ea', '#5c9fd8', '#f0b78f', '#93a4d9', '#7fc0d8']
const LEAVES = ['#4f8a54', '#3f7a55', '#6b9a4a', '#5b8f62']

/** Sky, clouds and the mountains, down to `horizon`. */
export function backdrop(chance: Chance, horizon: number): string {
  const cloud = () =>
    at(
      chance.between(0, WIDTH),
      chance.between(50, 230),
      chance.between(6, 13) / 10,
      shape('M-110 0a34 30 0 0 1 52-26a52 48 0 0 1 98-6a40 34 0 0 1 70 32z', '#ffffffb8'),
    )
  const ridge = (rise: number, fill: string) => {
    const peaks = repeat(11, index => `L${index * 120} ${horizon - rise + (index % 2) * 40 - chance.between(0, 70)}`)
    return shape(`M0 ${horizon}${peaks}V${horizon}z`, fill)
  }
  return [
    box(0, 0, WIDTH, horizon, chance.oneOf(SKIES)),
    box(0, 0, WIDTH, horizon, HAZE),
    oval(chance.between(100, 1100), 150, 260, 260, GLOW),
    repeat(4, cloud),
    ridge(260, '#a9b8d0'),
    ridge(170, '#93a7bd'),
    box(0, horizon - 340, WIDTH, 340, HAZE),
  ].join('')
}

export function skyline(chance: Chance, horizon: number): string {
  return repeat(12, index => {
    const height = chance.between(90, 250)
    const floors = repeat(
      Math.floor(height / 30),
      floor => `M${index * 104 + 8} ${horizon - height + 18 + floor * 30}h68`,
    )
    const fill = chance.oneOf(['#c5cbd3', '#d6d2cb', '#b7c1cc'])
    return box(index * 104 - 6, horizon - height, 96, height, fill) + line(floors, '#ffffff70', 8)
  })
}

export function tree(chance: Chance, x: number, y: number, scale: number): string {
  const leaf = chance.oneOf(LEAVES)
  const tuft = (fill: string, lift: number, radius: number) =>
    oval(chance.between(-58, 58), chance.between(-190, -130) - lift, radius, radius * 0.9, fill)
  return at(
    x,
    y,
    scale,
    oval(0, 0, 70, 9, DARKER),
    line('M0 0v-150m0 70l30-45m-30 25l-24-34', '#6b5140', 12),
    oval(0, -185, 76, 76, leaf),
    repeat(8, () => tuft(leaf, 10, 48)),
    repeat(3, () => tuft(DARKER, 0, 30)),
    repeat(5, () => tuft(LIGHTER, 40, 24)),
  )
}

export const cypress = (x: number, y: number, scale: number) =>
  at(
    x,
    y,
    scale,
    shape('M-16 0C-48-70-22-170 0-240C22-170 48-70 16 0z', '#35674a'),
    shape('M0 0V-240C22-170 48-70 16 0z', DARKER),
  )

export function hedge(chance: Chance, x: number, y: number, count: number): string {
  return repeat(count, index => oval(x + index * 30, y, 26, chance.between(17, 26), chance.oneOf(LEAVES)))
}
