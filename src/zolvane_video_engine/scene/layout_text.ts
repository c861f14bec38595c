// The one layout of a text on the film: the compositor paints by it, and the stage puts its handles by it.
import { characters } from '~/core/utils/characters'
import { type CanvasFontFamily, canvasFonts } from '~/platform/media/canvas_fonts'
import type { Size } from '../project/frame'
import { clamp } from '../project/numbers'
import type { TextFont } from '../project/video_project'
import type { TextStyle } from './draw'

/** The lengths below are pixels of a frame of this width. */
const REFERENCE_WIDTH = 320
const PADDING_X = 9
const PADDING_Y = 5
const MARGIN = 16
const MAX_LINE_WIDTH = 0.6 * REFERENCE_WIDTH - 2 * PADDING_X
const LINE_SPACING = 1.15
/** Measured at one size and then scaled, so that lines break alike on every size of frame. */
const MEASURING_SIZE = 100

const FAMILIES: Record<TextFont, CanvasFontFamily> = { vazirmatn: 'Vazirmatn', naskh: 'NotoNaskhArabic' }

/** In pixels of the frame that was given. */
export interface TextLayout extends Size {
  readonly left: number
  readonly top: number
  /** The size of one pixel of the reference frame. */
  readonly unit: number
  readonly font: string
  readonly words: readonly PlacedWord[]
}

interface Word {
  readonly text: string
  /** Where it begins in the whole text. */
  readonly offset: number
  readonly width: number
}

/** Placed from the box's upper left corner. */
export interface PlacedWord extends Word {
  readonly left: number
  readonly baseline: number
  readonly direction: 'ltr' | 'rtl'
}

/** Until it is done, `layoutText` measures in another font. */
export async function loadTextFonts(fonts: readonly TextFont[] = ['vazirmatn', 'naskh']): Promise<void> {
  await Promise.all(fonts.map(font => canvasFonts.load(FAMILIES[font])))
}

let measuring: OffscreenCanvasRenderingContext2D | undefined

export function layoutText(
  text: string,
  style: Pick<TextStyle, 'font' | 'fontSize' | 'x' | 'y'>,
  frame: Size,
): TextLayout {
  measuring ??= new OffscreenCanvas(1, 1).getContext('2d') as OffscreenCanvasRenderingContext2D
  const context = measuring
  context.font = canvasFonts.css(FAMILIES[style.font], MEASURING_SIZE)
  const unit = frame.width / REFERENCE_WIDTH
  const scale = (style.fontSize * unit) / MEASURING_SIZE
  const widthOf = (piece: string) => context.measureText(piece).width * scale
  const space = widthOf(' ')
  const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = context.measureText(' ')
  const lineHeight = (ascent + descent) * scale

  const lines = breakLines(text, MAX_LINE_WIDTH * unit, widthOf)
  const width = Math.max(...lines.map(line => lineWidth(line, space))) + 2 * PADDING_X * unit
  const height = lineHeight * (1 + LINE_SPACING * (lines.length - 1)) + 2 * PADDING_Y * unit
  const words = lines.flatMap((line, index) => {
    const baseline = PADDING_Y * unit + ascent * scale + index * LINE_SPACING * lineHeight
    let edge = (width + lineWidth(line, space)) / 2 + space
    return fromTheRight(line).map(word => {
      edge -= space + word.width
      return { ...word, left: edge, baseline }
    })
  })
  const margin = MARGIN * unit
  const left = clamp(style.x * frame.width - width / 2, margin, frame.width - margin - width)
  const top = clamp(style.y * frame.height - height / 2, margin, frame.height - margin - height)
  return { left, top, width, height, unit, words, font: canvasFonts.css(FAMILIES[style.font], style.fontSize * unit) }
}

function lineWidth(line: readonly Word[], space: number): number {
  return line.reduce((sum, word) => sum + word.width, space * Math.max(0, line.length - 1))
}

function breakLines(text: string, maxWidth: number, widthOf: (piece: string) => number): Word[][] {
  const space = widthOf(' ')
  const lines: Word[][] = [[]]
  for (const { 0: token, index } of text.matchAll(/\n|\S+/g)) {
    if (token === '\n') {
      lines.push([])
      continue
    }
    let offset = index
    for (const piece of fittingPieces(token, maxWidth, widthOf)) {
      const word = { text: piece, offset, width: widthOf(piece) }
      const line = lines.at(-1) as Word[]
      const fits = offset === index && lineWidth([...line, word], space) <= maxWidth
      if (fits || line.length === 0) line.push(word)
      else lines.push([word])
      offset += piece.length
    }
  }
  return lines
}

/** A word that is wider than a line, such as a link, breaks between its letters. */
function fittingPieces(word: string, maxWidth: number, widthOf: (piece: string) => number): string[] {
  if (widthOf(word) <= maxWidth) return [word]
  const pieces: string[] = []
  for (const letter of characters(word)) {
    const last = pieces.at(-1)
    if (last && widthOf(last + letter) <= maxWidth) pieces[pieces.length - 1] = last + letter
    else pieces.push(letter)
  }
  return pieces
}

export const RTL_LETTER = /(?=\p{L})[\p{Script=Arabic}\p{Script=Hebrew}]/u

/** Words are placed one by one, so that they can appear one by one. Latin ones in a row keep their own order. */
function fromTheRight(line: readonly Word[]) {
  const runs: { isLatin: boolean; words: Word[] }[] = []
  for (const word of line) {
    const run = runs.at(-1)
    const isRtl = RTL_LETTER.test(word.text)
    if (run?.isLatin && !isRtl) run.words.unshift(word)
    else runs.push({ isLatin: !isRtl && /\p{L}/u.test(word.text), words: [word] })
  }
  return runs.flatMap(({ isLatin, words }) => {
    const direction: PlacedWord['direction'] = isLatin && (words.length > 1 || runs.length === 1) ? 'ltr' : 'rtl'
    return words.map(word => ({ ...word, direction }))
  })
}
