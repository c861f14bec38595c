import { describe, expect, test } from 'vitest'
import {
  animationPresets,
  clipKeyframeTracks,
  presetKinds,
  textTracks,
} from '~/zolvane_video_engine/project/animation_presets'
import { poseAt, type Track } from '~/zolvane_video_engine/project/keyframes'
import { animationChoice } from './animation_choice'
import { addCurvePoint, constantCurve, moveCurvePoint, removeCurvePoint } from './curve_edits'
import { docOf, given, video } from './docs_testing'
import { EditorDoc } from './editor_doc'
import { editTracks, setAnimation, setSpeed, trimClip } from './edits/clip_edits'
import { addText, setTextAnimation, setTextRange } from './edits/text_edits'
import { addVideoOverlay, cornerTracks } from './edits/video_overlay_edits'
import { addKeyframe, freezeAt, movementPoints, setValueAt, toggleKeyframeAt, updateKeyframe } from './keyframe_edits'
import { layerClipById, textById } from './lookups'

const clipOf = (doc: EditorDoc, id = 'a') => given(layerClipById(doc, id))
const choices = (doc: EditorDoc, id = 'a') => presetKinds.map(kind => animationChoice(clipOf(doc, id), kind))
const animated = (doc: EditorDoc, ids: string[], id = 'a') =>
  presetKinds.reduce((edited, kind, at) => setAnimation(edited, id, kind, ids[at] ?? ''), doc)

describe('animation presets', () => {
  const plain = addVideoOverlay(docOf(video('a')), video('inset', 4), 0).doc

  test.each(['a', 'inset'])(
    'all entrances, exits and whole-clip presets can be combined on the clip "%s", and removed without a trace',
    id => {
      const [entrances = [], exits = [], wholes = []] = presetKinds.map(kind => [
        '',
        ...animationPresets.filter(it => it.kind === kind).map(it => it.id),
      ])
      for (const ids of entrances.flatMap(entrance =>
        exits.flatMap(exit => wholes.map(whole => [entrance, exit, whole])),
      )) {
        const doc = animated(plain, ids, id)
        expect(choices(doc, id)).toEqual(ids)
        expect(clipOf(animated(doc, [], id), id).tracks).toEqual(id === 'a' ? {} : cornerTracks)
      }
    },
  )

  test('an inset pops in at its own place and size', () => {
    const tracks = clipKeyframeTracks(clipOf(animated(plain, ['pop-in'], 'inset'), 'inset'))
    expect([0, 1].map(t => poseAt(tracks, t))).toMatchObject([
      { x: 0.28, scale: expect.closeTo(0.32) },
      { x: 0.28, scale: 0.4 },
    ])
  })

  test('an exit stays at the end of a clip or text that changes its length', () => {
    const ids = ['pop-in', 'fade-out', 'ken-burns-out']
    const slowed = setSpeed(trimClip(animated(plain, ids), 'a', 0, 8), 'a', 0.5)
    expect(choices(slowed)).toEqual(ids)
    expect([15, 16].map(t => poseAt(clipKeyframeTracks(clipOf(slowed)), t).opacity)).toEqual([1, 0])
    const shortened = setTextRange(setTextAnimation(addText(plain, 't'), 't', 'exit', 'spin-out'), 't', 1, 2)
    const text = given(textById(shortened, 't'))
    expect(text.animations.exit).toBe('spin-out')
    expect(poseAt(textTracks(text), 1)).toMatchObject({ opacity: 0, rotation: 30 })
  })

  test('keyframes that were set by hand outlive the presets around them', () => {
    const mixed = editTracks(animated(plain, ['pop-in']), 'a', tracks =>
      setValueAt(setValueAt(tracks, 'scale', 3, 3), 'scale', 5, 2),
    )
    const changed = animated(mixed, ['slide-up-in', 'zoom-out'])
    expect([choices(mixed), choices(changed)]).toEqual([
      ['pop-in', '', ''],
      ['slide-up-in', 'zoom-out', ''],
    ])
    expect(clipOf(animated(changed, [])).tracks.scale).toMatchObject([
      { t: 3, value: 3 },
      { t: 5, value: 2 },
    ])
  })

  test('a draft that holds the keyframes of its presets, not their names, moves as it did', () => {
    const opacity = [
      { t: 9, value: 1, easing: 'linear' },
      { t: 10, value: 0, easing: 'linear' },
    ]
    const old = { id: 'a', path: 'a.mp4', sourceEnd: 10, tracks: { opacity } }
    const doc = animated(EditorDoc.fromJson({ project: { clips: [old] } }), ['pop-in'])
    const tracks = clipKeyframeTracks(clipOf(doc))
    expect([0, 5, 9.5, 10].map(t => poseAt(tracks, t).opacity)).toEqual([0, 1, 0.5, 0])
  })

  test('an older entrance stays when an exit is chosen', () => {
    const doc = setAnimation(docOf(video('a', 10, { animationIn: 'zoom' })), 'a', 'exit', 'fade-out')
    expect([...choices(doc), clipOf(doc).animationIn]).toEqual(['zoom-in-soft', 'fade-out', '', ''])
  })
})

test('a first value holds for the whole clip, keyframes make it move, and freezing keeps the pose of a moment', () => {
  const still = setValueAt({}, 'scale', 3, 9)
  expect([still, movementPoints(still)]).toEqual([{ scale: [{ t: 0, value: 4, easing: 'linear' }] }, 0])
  const moving = setValueAt(toggleKeyframeAt(still, 2), 'scale', 2.04, 2)
  expect([moving.scale?.length, moving.x?.length, movementPoints(moving)]).toEqual([2, 1, 2])
  expect(freezeAt(moving, 1)).toEqual({ scale: [{ t: 0, value: 3, easing: 'linear' }] })
  expect(toggleKeyframeAt(moving, 1.96)).toEqual(still)
})

test('a track refuses a keyframe too many, too close to another, or without a number', () => {
  const full: Track = Array.from({ length: 20 }, (_, t) => ({ t, value: 0, easing: 'linear' }))
  expect(addKeyframe(full, { t: 0.5, value: 1, easing: 'hold' }, 'x')).toBe(full)
  expect(addKeyframe(full, { t: 1.005, value: 1, easing: 'hold' }, 'x')[1]?.value).toBe(1)
  expect(updateKeyframe(full, 0, 'x', { t: 2.995 })).toBe(full)
  expect(updateKeyframe(full, 0, 'x', { value: Number.NaN })).toBe(full)
  expect(updateKeyframe(full, 0, 'x', { t: 2.5 })[2]?.t).toBe(2.5)
})

test('a speed curve keeps its ends, and its points apart', () => {
  const curve = addCurvePoint(constantCurve(2), 0.5)
  for (const refused of [addCurvePoint(curve, 0.505), addCurvePoint(curve, 1), removeCurvePoint(curve, 2)])
    expect(refused).toBe(curve)
  expect(moveCurvePoint(curve, 1, 3, 9)[1]).toEqual({ at: 0.99, speed: 4 })
  expect(moveCurvePoint(curve, 0, 0.2, 0)[0]).toEqual({ at: 0, speed: 0.25 })
})
