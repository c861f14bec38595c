import { expect, test } from 'vitest'
import { restingStop } from './sheet_drag'

test.each([
  ['let go near a size', 0.8, 0, 0.95],
  ['let go near the smallest size', 0.45, 0.2, 0.36],
  ['thrown down', 0.9, 1, 0.6],
  ['thrown up', 0.62, -1, 0.95],
  ['thrown up at the top', 0.95, -1, 0.95],
  ['thrown up from below the smallest size', 0.3, -1, 0.36],
])('a sheet that is %s (size %d, speed %d) comes to rest at %d', (_, size, velocity, stop) => {
  expect(restingStop([0.36, 0.6, 0.95], size, velocity)).toBe(stop)
})
