import { expect, test } from 'vitest'
import { docOf, photo, video } from '../docs_testing'
import { dragClipEdge } from './clip_drag'

const speedPoints = [
  { at: 0, speed: 0.5 },
  { at: 1, speed: 3 },
]

test.each([
  ['a clip by the first speed of its curve', video('a', 10, { speedPoints }), 'start', 1, 45, { sourceStart: 0.5 }],
  ['a clip by the last speed of its curve', video('a', 10, { speedPoints }), 'end', -1, 45, { sourceEnd: 7 }],
  ['a photo from its start', photo('a'), 'start', -2, 45, { duration: 5 }],
  ['a photo up to the limit', photo('a'), 'end', 99, 45, { duration: 35 }],
  ['a photo in a video that is already too long', photo('a'), 'end', -0.5, 11, { duration: 2.5 }],
] as const)('dragging an edge changes the length of %s', (_, clip, edge, seconds, limit, fields) => {
  expect(dragClipEdge(docOf(clip, video('b')), 'a', edge, seconds, limit).project.clips[0]).toMatchObject(fields)
})
