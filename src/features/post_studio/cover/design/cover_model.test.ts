import { expect, test } from 'vitest'
import {
  type CoverDesign,
  type CoverStroke,
  type CoverText,
  DEFAULT_CROP,
  EMPTY_DESIGN,
  moveLayer,
  newText,
  profileTileRect,
  scaleText,
  sourceRect,
} from './cover_model'
import { coverProblem } from './cover_problem'

test.each([
  [{}, { left: 218.75, top: 0, width: 562.5, height: 1000 }],
  [{ offsetX: -1 }, { left: 0 }],
  [{ offsetX: 7 }, { left: 437.5 }],
  [{ zoom: 2 }, { left: 359.375, top: 250, width: 281.25, height: 500 }],
])('a story with the crop %j shows the expected part of a square photo', (crop, rect) => {
  expect(sourceRect({ ...DEFAULT_CROP, ...crop }, { width: 1000, height: 1000 }, 1920)).toMatchObject(rect)
})

test.each([
  ['story', { left: 0, top: 240, width: 1080, height: 1440 }],
  ['post', { left: 33.75, top: 0, width: 1012.5, height: 1350 }],
  ['square', { left: 135, top: 0, width: 810, height: 1080 }],
] as const)("a profile's grid shows the middle of a %s", (aspect, rect) => {
  expect(profileTileRect(aspect)).toEqual(rect)
})

test.each([
  [9, 1.14, 10.26],
  [19, 1.14, 20],
  [3.1, 0.88, 3],
])('a text of size %d scaled by %d has size %d', (sizePercent, factor, size) => {
  expect(scaleText({ ...newText('a'), sizePercent }, factor).sizePercent).toBe(size)
})

test.each([
  ['a', true, 'bac'],
  ['c', false, 'acb'],
  ['c', true, 'abc'],
  ['a', false, 'abc'],
  ['?', true, 'abc'],
])('moving layer %s (forward: %s) gives %s', (id, isForward, order) => {
  const texts = [newText('a'), newText('b'), newText('c')]
  expect(moveLayer(texts, id, isForward).map(text => text.id)).toEqual([...order])
})

const withText = (change: Partial<CoverText>) => ({ texts: [newText('a'), { ...newText('b'), ...change }] })
const withStroke = (change: Partial<CoverStroke>) => ({
  strokes: [{ id: 's', color: '#facc15', widthPercent: 2, opacity: 1, points: [{ x: 0, y: 0 }], ...change }],
})

test.each<[string, Partial<CoverDesign>, string | null]>([
  ['120 emoji in a corner', withText({ text: '🏠'.repeat(120), x: 1, y: 0 }), null],
  ['a dot', withStroke({}), null],
  ['too much zoom', { crop: { ...DEFAULT_CROP, zoom: 3.1 } }, 'بین ۱ تا ۳'],
  ['nine empty texts', { texts: Array(9).fill({ ...newText('a'), text: '' }) }, 'حداکثر ۸ متن'],
  ['a text of only white space', withText({ text: ' \n ' }), 'خالی'],
  ['spaces past the limit of a text', withText({ text: `${'ب'.repeat(119)}  ` }), '۱۲۰ نویسه'],
  ['a text whose place is no number', withText({ y: Number.NaN }), 'داخل تصویر'],
  ['a short colour', withText({ gradientTo: '#fff' }), 'رنگ متن'],
  ['no colour for a shadow that is off', withText({ shadow: false, shadowColor: '' }), 'رنگ متن'],
  ['too much glow', withText({ glow: 1.1 }), 'از بازه بیرون'],
  ['a stroke without points', withStroke({ points: [] }), 'نقاشی کاور معتبر نیست.'],
])('the problem of a cover with %s is $2', (_, design, problem) => {
  expect(coverProblem({ ...EMPTY_DESIGN, ...design })).toEqual(problem && expect.stringContaining(problem))
})
