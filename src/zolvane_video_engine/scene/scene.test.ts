import { expect, test } from 'vitest'
import { defaultMask, neutralGrade } from '../project/look'
import {
  defaultCaptionStyle,
  emptyProject,
  type MainClip,
  newClip,
  newImageOverlay,
  newText,
  type VideoProject,
} from '../project/video_project'
import type { TextPicture, VideoPicture } from './draw'
import { isUntouched, scene } from './scene'

const clip = (id: string, fields: Partial<MainClip> = {}) => newClip({ id, path: id, sourceEnd: 4, ...fields })
const project = (fields: Partial<VideoProject>) => ({ ...emptyProject, clips: [clip('a')], ...fields })
const moving = {
  x: [
    { t: 1, value: 0, easing: 'linear' },
    { t: 2, value: 1, easing: 'linear' },
  ],
} as const

test.each([
  [0.05, 'a 0.05'],
  [0.1, 'b 0.00'],
  [0.3, 'c 10.00'],
  [1.8, 'c 13.00, d 0.50'],
  [2.3, 'd 1.00'],
  [99, 'd 4.00'],
])('at %f s the main track shows these clips, each at its own time: %s', (t, expected) => {
  const clips = [
    clip('a', { sourceEnd: 0.1, transition: 'fade', transitionDuration: 1 }),
    clip('b', { sourceEnd: 0.2 }),
    clip('c', { sourceStart: 10, sourceEnd: 14, speed: 2 }),
    clip('d', { transition: 'of a later version', transitionDuration: 1 }),
  ]
  const pictures = scene(project({ clips }), t).draws.map(draw => draw.picture as VideoPicture)
  expect(pictures.map(({ path, time }) => `${path} ${time.toFixed(2)}`).join(', ')).toBe(expected)
})

test('layers lie in a fixed order, from their start to just before their end', () => {
  const layered = project({
    captions: { words: [{ id: 'w', text: 'w', start: 1, end: 2 }], style: defaultCaptionStyle },
    textClips: [newText({ id: 't', text: 't', start: 1, end: 2 })],
    imageOverlays: [newImageOverlay({ id: 'i', path: 'i', start: 1 })],
    videoOverlays: [{ clip: clip('v', { sourceEnd: 1 }), start: 1 }],
  })
  const keysAt = (t: number) => scene(layered, t).draws.map(draw => draw.key)
  expect(keysAt(0.99)).toEqual(['clip a a'])
  expect(keysAt(1)).toEqual(['clip a a', 'clip v v', 'image i', 'text t', 'captions'])
  expect(keysAt(2)).toEqual(['clip a a', 'image i'])
})

test.each([
  ['letters', 1, '👨‍👩‍👧'],
  ['letters', 1.5, '👨‍👩‍👧 خانهٔ'],
  ['words', 1.5, '👨‍👩‍👧 خانهٔ'],
  ['words', 1.99, '👨‍👩‍👧 خانهٔ نوی'],
] as const)('typing by %s shows at %f s: %s', (unit, t, expected) => {
  const text = '👨‍👩‍👧 خانهٔ نوی'
  const textClips = [newText({ id: 't', text, start: 1, end: 4, typing: { unit, duration: 1 } })]
  const picture = scene(project({ textClips }), t).draws[1]?.picture as TextPicture
  expect(picture.text).toBe(text)
  expect(text.slice(0, picture.shownLength).trim()).toBe(expected)
})

test('a caption holds its whole line, shown up to the word that is said, which is highlighted', () => {
  const words = ['یک', 'دو', 'سه'].map((text, start) => ({ id: text, text, start, end: start + 1 }))
  const { draws } = scene(project({ captions: { words, style: defaultCaptionStyle } }), 1.5)
  const picture = draws[1]?.picture as TextPicture
  const { text, shownLength, highlight } = picture
  expect([text, text.slice(0, shownLength), text.slice(highlight?.from, highlight?.to).trim()]).toEqual([
    'یک دو سه',
    'یک دو',
    'دو',
  ])
})

test('motion blur draws several poses only while the clip moves', () => {
  const clips = [clip('a', { motionBlur: true, tracks: moving, fadeIn: 1 })]
  expect([0.5, 1.5, 3].map(t => scene(project({ clips }), t).draws[0]?.poses.length)).toEqual([1, 5, 1])
})

test.each<[Partial<MainClip>, boolean]>([
  [{ speed: 2, fadeIn: 1, animationIn: 'zoom', grade: neutralGrade }, true],
  [{ fadeIn: 2 }, false],
  [{ zoom: 1.1 }, false],
  [{ tracks: moving }, false],
  [{ grade: { ...neutralGrade, vignette: 0.1 } }, false],
  [{ mask: defaultMask }, false],
])('a clip with %j shows its picture unchanged at 1.5 s: %s', (fields, expected) => {
  expect(isUntouched(scene(project({ clips: [clip('a', fields)] }), 1.5))).toBe(expected)
})
