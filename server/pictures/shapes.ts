import type { repeatableChance } from '../store'

export type Chance = ReturnType<typeof repeatableChance>

export const WIDTH = 1200
export const HEIGHT = 800

// Light and shade are gradients laid over flat colours: blur filters make a long list stutter on a cheap phone.
const fade = (color: string, from: number, to: number) =>
  `<stop stop-color="${color}" stop-opacity="${from}"/><stop offset="1" stop-color="${color}" stop-opacity="${to}"/>`
export const SHADES = `<defs>
<linearGradient id="dusk" x2="0" y2="1">${fade('#1c1410', 0.2, 0)}</linearGradient>
<linearGradient id="haze" x2="0" y2="1">${fade('#fff', 0, 0.7)}</linearGradient>
<linearGradient id="sheen" x2="0.4" y2="1">${fade('#fff', 0.45, 0)}</linearGradient>
<radialGradient id="shadow">${fade('#1c1410', 0.4, 0)}</radialGradient>
<radialGradient id="glow">${fade('#fff3cf', 0.9, 0)}</radialGradient>
</defs>`
export const DUSK = 'url(#dusk)'
export const HAZE = 'url(#haze)'
export const SHEEN = 'url(#sheen)'
export const SHADOW = 'url(#shadow)'
export const GLOW = 'url(#glow)'
export const DARKER = '#00000018'
export const LIGHTER = '#ffffff28'
export const IRON = '#2f3439'

export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`

export const oval = (x: number, y: number, radiusX: number, radiusY: number, fill: string) =>
  `<ellipse cx="${x}" cy="${y}" rx="${radiusX}" ry="${radiusY}" fill="${fill}"/>`

export const shape = (path: string, fill: string) => `<path d="${path}" fill="${fill}"/>`

export const line = (path: string, color: string, width = 2) =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round"/>`

/** Draws `parts` around their own origin at (`x`, `y`). */
export const at = (x: number, y: number, scale: number, ...parts: string[]) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${parts.join('')}</g>`

export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/** A window or a glass door with `count` panes. */
export function glazing(x: number, y: number, width: number, height: number, glass: string, count: number): string {
  const bars = repeat(count - 1, index => `M${x + (width * (index + 1)) / count} ${y}v${height}`)
  const frame = line(`M${x} ${y}h${width}v${height}h${-width}z${bars}`, IRON, 5)
  return box(x, y, width, height, glass) + box(x, y, width, height, SHEEN) + frame
}
