import {
  bed,
  cabinets,
  carpet,
  desk,
  FABRICS,
  LINEN,
  lamp,
  painting,
  pendant,
  plant,
  sofa,
  table,
  WOODS,
} from './furniture'
import { backdrop, skyline } from './scenery'
import {
  box,
  type Chance,
  DARKER,
  DUSK,
  GLOW,
  glazing,
  HEIGHT,
  IRON,
  line,
  oval,
  repeat,
  SHADOW,
  SHEEN,
  shape,
  WIDTH,
} from './shapes'

const WALLS = ['#f1eadf', '#e6e9e4', '#ece0d2', '#dfe6ea', '#cfdad0', '#f3efe9', '#e9d9cf']
const FLOORS = ['#c9a073', '#b0845a', '#ddd5c8', '#d8b88f', '#c4bfb8']

/** Walls, ceiling and floor, seen from the door. The back wall spans 130 to 1070, and 110 to 570. */
function emptyRoom(chance: Chance): string {
  return [
    box(0, 0, WIDTH, HEIGHT, chance.oneOf(WALLS)),
    shape('M0 30l130 80v460L0 660zM1200 30l-130 80v460l130 90z', DARKER),
    box(130, 110, 940, 200, DUSK) + oval(600, 300, 520, 260, GLOW),
    shape('M0 0h1200v30l-130 80H130L0 30z', '#faf8f4'),
    repeat(4, index => oval(270 + index * 220, 76, 16, 5, '#f5dfa6')),
    shape('M130 570h940l130 90v140H0V660z', chance.oneOf(FLOORS)),
    line(
      repeat(15, index => `M${159 + index * 63} 570L${index * 107 - 149} 800`),
      DARKER,
    ),
    shape('M130 570h940l130 90H0z', DUSK),
    line('M0 655l130-90h940l130 90', '#faf8f4', 12),
  ].join('')
}

/** A window with the town behind it, and its light on the floor. */
function outlook(chance: Chance, x: number, width: number, height: number): string {
  const frame = `x="${x}" y="160" width="${width}" height="${height}" viewBox="0 0 ${WIDTH} 700"`
  return [
    `<svg ${frame} preserveAspectRatio="xMidYMid slice">${backdrop(chance, 700)}${skyline(chance, 700)}</svg>`,
    glazing(x, 160, width, height, 'none', Math.round(width / 110)),
    shape(`M${x} 590h${width}l130 190H${x + 50}z`, SHEEN),
  ].join('')
}

function curtainedOutlook(chance: Chance, x: number, width: number): string {
  const cloth = chance.oneOf([LINEN, '#cdbfa9', ...FABRICS])
  const curtain = (left: number) =>
    box(left, 140, 64, 424, cloth, 6) +
    line(
      repeat(3, fold => `M${left + 14 + fold * 18} 146v412`),
      DARKER,
      6,
    )
  const rod = line(`M${x - 52} 140h${width + 104}`, IRON, 5)
  return outlook(chance, x, width, 360) + curtain(x - 42) + curtain(x + width - 22) + rod
}

export function livingRoom(chance: Chance): string[] {
  const [middle, paintings] = [chance.between(720, 770), chance.between(1, 3)]
  return [
    emptyRoom(chance),
    curtainedOutlook(chance, 195, chance.between(230, 300)),
    repeat(paintings, index => painting(chance, middle + 30 + (index - (paintings - 1) / 2) * 132, 385)),
    carpet(chance, 660, 770),
    lamp(middle + 262, 610, 220),
    sofa(chance, middle, 630),
    table(middle - 60, 712, 120, 62, chance.oneOf(WOODS)) + plant(chance, middle - 100, 636, 0.3),
    plant(chance, chance.between(150, 330), 660, 1.15),
  ]
}

export function bedroom(chance: Chance): string[] {
  const wood = chance.oneOf(WOODS)
  const nightstand = (x: number) => oval(x, 612, 70, 12, SHADOW) + cabinets(x - 45, 530, 1, 80, wood) + lamp(x, 528, 44)
  return [
    emptyRoom(chance),
    curtainedOutlook(chance, 190, 200),
    box(520, 110, 400, 450, chance.oneOf([wood, DARKER, '#ffffff60'])),
    line(
      repeat(19, index => `M${540 + index * 20} 112v446`),
      DARKER,
      3,
    ),
    painting(chance, 655, 350) + painting(chance, 785, 350),
    carpet(chance, 720, 785),
    nightstand(470) + nightstand(970),
    bed(chance, 720, 700),
    plant(chance, 130, 690, 1.1),
  ]
}

export function kitchen(chance: Chance): string[] {
  const [paint, wood] = [chance.oneOf(['#e9e6df', '#44606a', '#7d8b6a', '#3b4654', '#b89a78']), chance.oneOf(WOODS)]
  const upper = chance.oneOf([paint, '#eeebe4', wood])
  const island = chance.between(300, 460)
  return [
    emptyRoom(chance),
    box(160, 300, 720, 150, '#f8f6f1') +
      line(
        repeat(6, row => `M160 ${310 + row * 24}h720`),
        '#00000010',
      ),
    outlook(chance, 180, 230, 230),
    cabinets(430, 160, 2, 150, upper) + cabinets(790, 160, 1, 150, upper) + box(430, 310, 450, 40, DUSK),
    shape('M675 112h50v140l55 44v14H620v-14l55-44z', '#aeb4b9'),
    cabinets(160, 456, 8, 134, paint) +
      box(154, 444, 730, 14, IRON) +
      line('M290 444v-44a18 18 0 0 1 36 0', '#8d949a', 6),
    box(668, 412, 64, 32, '#b8694a', 6) + plant(chance, 830, 444, 0.4),
    box(890, 220, 150, 372, '#c3c8cc', 8) +
      box(890, 220, 150, 372, SHEEN, 8) +
      line('M965 222v368M952 360v90M978 360v90', '#7c8388', 4),
    oval(island + 180, 722, 280, 28, SHADOW),
    cabinets(island, 560, 4, 160, wood) + shape(`M${island + 10} 524h340l30 26v14h-400v-14z`, '#fbfaf7'),
    repeat(3, index => table(island + 70 + index * 110, 760, 38, 112, IRON)),
    pendant(island + 100, 330, '#c8a25e') + pendant(island + 260, 330, '#c8a25e'),
  ]
}

export function office(chance: Chance): string[] {
  const [wood, fabric] = [chance.oneOf(WOODS), chance.oneOf(FABRICS)]
  const shelf = (y: number) =>
    repeat(chance.between(4, 8), index => box(872 + index * 20, y - 52, 17, 52, chance.oneOf(FABRICS), 2)) +
    box(860, y, 180, 10, wood)
  return [
    emptyRoom(chance),
    outlook(chance, 180, 640, 330),
    repeat(3, index => shelf(240 + index * 90)) + cabinets(860, 480, 2, 110, wood),
    pendant(380, 220, fabric) + pendant(720, 220, fabric),
    desk(380, 680, wood, fabric) + desk(720, 680, wood, fabric),
    plant(chance, 1090, 700, 1.2) + plant(chance, 130, 640, 0.9),
  ]
}
