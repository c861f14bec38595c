import { backdrop, cypress, hedge, skyline, tree } from './scenery'
import {
  box,
  type Chance,
  DARKER,
  DUSK,
  GLOW,
  glazing,
  IRON,
  LIGHTER,
  line,
  oval,
  repeat,
  SHEEN,
  shape,
  WIDTH,
} from './shapes'

const STONES = ['#efe6d6', '#e4d3b8', '#f4f1ea', '#d9d6d0', '#e9d8c8']
const CLADDINGS = ['#a8623f', '#8a6244', '#4d555e', '#b9794e', '#7b8a84']
const GLASS = ['#54788f', '#5f879e', '#486a80', '#f2d59a']

const street = () =>
  box(0, 700, WIDTH, 40, '#cfc9bf') +
  box(0, 736, WIDTH, 64, '#666b72') +
  line(
    repeat(8, index => `M${index * 160 + 20} 778h80`),
    '#ffffffa0',
    5,
  )

export function facade(chance: Chance): string[] {
  const [stone, cladding] = [chance.oneOf(STONES), chance.oneOf(CLADDINGS)]
  const [bays, floors] = [chance.between(3, 5), chance.between(3, 5)]
  const [width, top] = [bays * 140, 595 - floors * 100]
  const left = 570 - width / 2
  const cladBay = chance.between(0, bays - 1)
  const bay = (column: number, floor: number) => {
    const [x, y] = [left + column * 140, top + floor * 100]
    if ((column + cladBay) % 2 === 0) return glazing(x + 34, y + 22, 72, 58, chance.oneOf(GLASS), 2)
    const balcony = box(x + 8, y + 60, 124, 30, '#d9edf590') + line(`M${x + 8} ${y + 60}h124`, IRON, 3)
    const slab = box(x + 4, y + 88, 132, 8, '#fff') + box(x + 4, y + 96, 132, 16, DUSK)
    const plants = chance.fraction() < 0.4 ? hedge(chance, x + 42, y + 68, 1) : ''
    return glazing(x + 20, y + 16, 100, 72, chance.oneOf(GLASS), 3) + plants + balcony + slab
  }
  const side = `M${left + width} ${top}l90 50V700h-90z`
  return [
    backdrop(chance, 700),
    skyline(chance, 700),
    shape(side, stone) + shape(side, '#00000030'),
    box(left, top, width, 700 - top, stone),
    box(left + cladBay * 140, top, 140, 700 - top, cladding),
    line(
      repeat(floors * 4, row => `M${left} ${top + row * 25}h${width}`),
      '#0000000c',
    ),
    box(left, top, width, 60, DUSK) + box(left - 12, top - 16, width + 24, 18, '#faf8f3'),
    repeat(floors, floor => repeat(bays, column => bay(column, floor))),
    box(left, 604, width, 96, '#5a5651') + glazing(510, 622, 120, 78, '#f2d59a', 2) + box(490, 604, 160, 12, IRON),
    street(),
    hedge(chance, left + 20, 688, bays + 1) + hedge(chance, left + width - 20 - bays * 30, 688, bays + 1),
    tree(chance, chance.between(70, 170), 722, 1.35) + tree(chance, chance.between(1030, 1130), 722, 1.15),
  ]
}

export function villa(chance: Chance): string[] {
  const [stone, cladding, glass] = [chance.oneOf(STONES), chance.oneOf(CLADDINGS), chance.oneOf(GLASS)]
  const upper = chance.between(300, 480)
  const roof = chance.oneOf([
    shape(`M${upper - 40} 254l110-96h280l110 96z`, chance.oneOf(['#a5492f', '#4d555e'])),
    box(upper - 30, 232, 480, 22, IRON),
  ])
  return [
    backdrop(chance, 560),
    repeat(9, index => tree(chance, index * 150, 570, chance.between(6, 10) / 10)),
    box(0, 556, WIDTH, 244, '#82ad62') + box(0, 556, WIDTH, 120, DUSK),
    box(upper, 250, 420, 160, stone) + box(upper + 290, 250, 130, 160, cladding) + box(upper, 250, 420, 50, DUSK),
    glazing(upper + 34, 286, 220, 110, glass, 3) + glazing(upper + 325, 290, 60, 70, glass, 1) + roof,
    box(270, 410, 660, 170, stone) + box(270, 410, 170, 170, cladding) + box(270, 410, 660, 60, DUSK),
    box(256, 354, 688, 42, '#d9edf570') + line('M256 354h688', IRON, 3) + box(246, 394, 708, 20, '#faf8f3'),
    glazing(480, 446, 410, 132, glass, 5) + box(320, 456, 72, 124, IRON) + line('M380 505v30', '#d8b878', 4),
    shape('M240 580h720l130 170H110z', '#e8e0d2'),
    shape('M400 616h520l84 108H356z', '#3fb0cf') + shape('M400 616h520l84 108H356z', SHEEN),
    line(
      repeat(6, () => `M${chance.between(430, 820)} ${chance.between(635, 710)}h70`),
      '#ffffff80',
      3,
    ),
    cypress(215, 596, 1) + cypress(985, 596, 1.1) + cypress(1045, 612, 0.85) + hedge(chance, 20, 640, 5),
  ]
}

export function shop(chance: Chance): string[] {
  const [stone, paint] = [chance.oneOf(STONES), chance.oneOf(['#1f6f6b', '#9c3d3a', '#2d4a73', '#3d5c3f', '#b7772e'])]
  const goods = () => chance.oneOf(['#c9664d', '#5b8f88', '#fffaf0', '#d9a441', '#66799c'])
  const shelf = (y: number) =>
    repeat(12, index => box(268 + index * 38, y - 44 + (index % 3) * 8, 26, 44 - (index % 3) * 8, goods(), 4)) +
    box(250, y, 480, 8, '#8a6244')
  return [
    box(0, 0, WIDTH, 700, stone),
    line(
      repeat(14, row => `M0 ${row * 50}h${WIDTH}`),
      '#00000010',
    ),
    repeat(5, index => glazing(90 + index * 220, 20, 140, 110, chance.oneOf(GLASS), 2)),
    box(210, 180, 780, 520, paint) + box(400, 204, 400, 52, LIGHTER, 8),
    box(250, 330, 700, 330, '#f6e3b8') + oval(600, 420, 340, 150, GLOW),
    shelf(480) + shelf(560) + shelf(640),
    glazing(250, 330, 480, 330, 'none', 2) + glazing(770, 330, 180, 368, '#e9cf9a', 2) + box(733, 330, 34, 370, paint),
    box(210, 370, 780, 70, DUSK),
    repeat(14, index =>
      shape(`M${222 + index * 54} 280h54l${index - 6} 84a29 24 0 0 1-55 0z`, index % 2 ? '#fbf6ea' : paint),
    ),
    street(),
    cypress(150, 712, 0.9) + box(118, 672, 64, 46, IRON, 6) + tree(chance, 1100, 724, 1.5),
  ]
}

export function land(chance: Chance): string[] {
  const [left, right] = [chance.between(300, 420), chance.between(780, 920)]
  const post = (x: number, y: number) => line(`M${x} ${y}v${-(y - 400) / 5}`, '#f4efe4', (y - 380) / 36)
  const fence = (from: number, to: number) =>
    line(`M${from} 474L${to} 668M${from} 482L${to} 694`, '#f4efe4') +
    repeat(7, index => post(from + ((to - from) * index) / 6, 490 + index * 39))
  return [
    backdrop(chance, 450),
    box(0, 440, WIDTH, 360, chance.oneOf(['#8fb368', '#a5b56e', '#7ea867'])) + box(0, 440, WIDTH, 160, DUSK),
    repeat(14, index => tree(chance, index * 92, 456, chance.between(25, 45) / 100)),
    shape(`M${left} 490H${right}L1080 724H120z`, chance.oneOf(['#c9a877', '#b8935f', '#b9c47d'])),
    line(
      repeat(11, index => `M${left + ((right - left) * (index + 1)) / 12} 492L${200 + index * 80} 722`),
      DARKER,
      5,
    ),
    fence(left, 120) + fence(right, 1080),
    box(0, 748, WIDTH, 52, '#d8cdb8'),
    tree(chance, 110, 600, 1.1) + cypress(1090, 570, 0.8) + cypress(1145, 596, 1),
  ]
}
