import { at, box, type Chance, DARKER, GLOW, IRON, LIGHTER, line, oval, repeat, SHADOW, SHEEN, shape } from './shapes'

export const FABRICS = ['#3f6f73', '#b8694a', '#7d8b6a', '#4b5f82', '#c9a15c', '#8d8782', '#96565c']
export const WOODS = ['#a9774e', '#7d5638', '#c49a6c']
export const LINEN = '#f7f2e8'

// Each piece stands with the middle of its foot at (x, y).

export function sofa(chance: Chance, x: number, y: number): string {
  const fabric = chance.oneOf(FABRICS)
  const seat = (index: number) =>
    box(-183 + index * 123, -166, 120, 88, LIGHTER, 16) + box(-183 + index * 123, -84, 120, 36, '#ffffff38', 12)
  const arms = box(-222, -116, 40, 98, fabric, 16) + box(182, -116, 40, 98, fabric, 16)
  const cushions = box(-168, -140, 66, 60, chance.oneOf(FABRICS), 14) + box(104, -140, 66, 60, LINEN, 14)
  const frame = line('M-190-20v18M190-20v18', IRON, 9) + box(-196, -172, 392, 154, fabric, 20)
  return at(
    x,
    y,
    1,
    oval(0, 0, 280, 30, SHADOW),
    frame,
    repeat(3, seat),
    arms,
    box(-222, -44, 444, 26, DARKER, 12),
    cushions,
  )
}

export function carpet(chance: Chance, x: number, y: number): string {
  const [ground, border] = chance.oneOf([
    ['#9c3436', '#273a5e'],
    ['#e6dac3', '#a98a63'],
    ['#2c4468', '#9c3436'],
  ] as const)
  const field = (inset: number) =>
    `M${-290 + inset * 2} ${-130 + inset * 0.7}H${290 - inset * 2}L${400 - inset * 4} ${-inset}H${-400 + inset * 4}z`
  const medallion = shape('M-170-66L0-102 170-66 0-28z', border) + shape('M-84-66L0-84 84-66 0-47z', '#e9cf9a')
  return at(x, y, 1, shape(field(0), border), line(field(8), '#e9cf9a', 3), shape(field(17), ground), medallion)
}

export function table(x: number, y: number, halfWidth: number, height: number, wood: string): string {
  const legs = line(`M${18 - halfWidth} ${-height}l-10 ${height}M${halfWidth - 18} ${-height}l10 ${height}`, IRON, 7)
  const top = box(-halfWidth, -height - 14, halfWidth * 2, 18, wood, 7)
  return at(x, y, 1, oval(0, 0, halfWidth * 1.3, 16, SHADOW), legs, top)
}

export function plant(chance: Chance, x: number, y: number, scale: number): string {
  const leaf = (index: number) => {
    const [tipX, tipY] = [(index - 4) * 22, -chance.between(190, 250) + Math.abs(index - 4) * 22]
    return shape(
      `M0-56Q${tipX / 2 - 34} ${tipY * 0.8} ${tipX} ${tipY}Q${tipX / 2 + 34} ${tipY * 0.7} 0-56`,
      index % 2 ? '#3f7a55' : '#5f9c62',
    )
  }
  const pot =
    shape('M-36-66h72l-9 66h-54z', chance.oneOf([LINEN, '#c17a54', '#3aa0a6'])) + shape('M12-66h24l-9 66H8z', DARKER)
  return at(x, y, scale, oval(0, 0, 60, 12, SHADOW), repeat(9, leaf), pot)
}

export function lamp(x: number, y: number, height: number): string {
  const shade = shape(`M-22 ${-height - 46}h44l14 50h-72z`, '#fdeec6')
  return at(x, y, 1, oval(0, -height - 10, 110, 110, GLOW), line(`M0 0v${-height}M-18 0h36`, IRON, 5), shade)
}

/** Hangs from the ceiling down to `y`. */
export function pendant(x: number, y: number, color: string): string {
  return at(
    x,
    y,
    1,
    oval(0, 24, 90, 80, GLOW),
    line(`M0 0V${60 - y}`, IRON),
    oval(0, 2, 13, 13, '#fff6d8'),
    shape('M-38 2a38 36 0 0 1 76 0z', color),
  )
}

export function painting(chance: Chance, x: number, y: number): string {
  const hill = (y: number) => shape(`M-42 ${y}q24 ${chance.between(-30, 30)} 42 0t42 0V-14h-84z`, chance.oneOf(FABRICS))
  const art = oval(chance.oneOf([-24, 24]), -110, 10, 10, '#d9a441') + hill(-80) + hill(-58) + hill(-36)
  return at(
    x,
    y,
    1,
    box(-52, -136, 112, 142, DARKER),
    box(-56, -142, 112, 142, IRON),
    box(-52, -138, 104, 134, LINEN),
    art,
  )
}

export function bed(chance: Chance, x: number, y: number): string {
  const head =
    box(-190, -290, 380, 170, chance.oneOf(FABRICS), 22) +
    line(
      repeat(5, index => `M${index * 63 - 126}-284v110`),
      DARKER,
      3,
    )
  const pillows = box(-150, -212, 138, 58, '#fff', 22) + box(12, -212, 138, 58, '#fff', 22)
  const blanket = shape('M-204-126h408l34 56v58h-476v-58z', chance.oneOf(FABRICS)) + box(-238, -70, 476, 58, DARKER)
  return at(x, y, 1, oval(0, -8, 320, 36, SHADOW), head, shape('M-176-172h352l56 102h-464z', LINEN), pillows, blanket)
}

export function cabinets(x: number, y: number, count: number, height: number, color: string): string {
  const door = (index: number) =>
    box(x + index * 90 + 3, y + 3, 84, height - 6, LIGHTER, 3) +
    line(`M${x + index * 90 + 33} ${y + 18}h24`, '#c8a25e', 4)
  return box(x, y, count * 90, height, color) + repeat(count, door)
}

export function desk(x: number, y: number, wood: string, fabric: string): string {
  const screen = line('M0-130v-24', IRON, 8) + box(-56, -218, 112, 68, IRON, 5) + box(-51, -213, 102, 58, SHEEN)
  const chair =
    line('M60-50V8m-40 10l40-12 40 12', IRON, 7) + box(22, -140, 76, 78, fabric, 18) + box(14, -62, 92, 18, IRON, 9)
  return table(x, y, 140, 116, wood) + at(x, y, 1, screen, chair)
}
