import { expect, test } from 'vitest'
import { parseSvgPathData } from './svg_path'

test.each([
  ['M0 0 10,10', 'M 0 0 L 10 10'],
  ['m1 1l2 2zm1 1 1 0', 'M 1 1 L 3 3 Z M 2 2 L 3 2'],
  ['M48.42.91h-1e1V5.', 'M 48.42 0.91 L 38.42 0.91 L 38.42 5'],
  ['M0 0a-5 5 0 012 3', 'M 0 0 A 5 5 0 0 1 2 3'],
  ['M1 1a5 5 0 0 1 0 0a0 5 0 0 1 2 2', 'M 1 1 L 3 3'],
  ['M0 0C0 1 2 3 4 4s1 1 2 2t1 1', 'M 0 0 C 0 1 2 3 4 4 C 6 5 5 5 6 6 Q 6 6 7 7'],
  ['M0 0Q1 2 2 0T4 0S5 5 6 6', 'M 0 0 Q 1 2 2 0 Q 3 -2 4 0 C 4 0 5 5 6 6'],
])('"%s" reads as "%s"', (text, path) => {
  expect(parseSvgPathData(text).flat().join(' ')).toBe(path)
})

test.each([
  ['1 2', 'عدد بدون فرمان در موقعیت 0', 0],
  ['M0 0z 1', 'عدد بدون فرمان در موقعیت 6', 6],
  ['M1e', 'عدد انتظار', 2],
  ['M0 0a1 1 0 2 0 1 1', 'پرچم قوس', 11],
])('"%s" is refused', (source, message, position) => {
  expect(() => parseSvgPathData(source)).toThrow(
    expect.objectContaining({ source, position, message: expect.stringContaining(message) }),
  )
})
