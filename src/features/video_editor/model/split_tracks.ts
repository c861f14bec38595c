import { ease } from '~/zolvane_video_engine/project/easing'
import {
  buildTracks,
  type KeyframeProperty,
  type Track,
  type Tracks,
  valueAt,
} from '~/zolvane_video_engine/project/keyframes'
import { limits } from '~/zolvane_video_engine/project/limits'
import { EPSILON } from '~/zolvane_video_engine/project/numbers'
import { restingTrack } from './keyframe_edits'

/** Of the whole way between two keyframes. */
const TOLERANCE = 0.02
const SHORTEST_STEP = 0.04
const SAMPLES = [0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9]

/** The tracks of a layer's two parts, which together move as the whole did. */
export function splitTracks(tracks: Tracks, cut: number): [Tracks, Tracks] {
  const side = (index: 0 | 1) =>
    buildTracks(property => {
      const part = splitTrack(tracks[property] ?? [], property, cut)[index]
      const [first] = part
      return first && part.every(({ value }) => value === first.value) ? restingTrack(property, first.value) : part
    })
  return [side(0), side(1)]
}

function splitTrack(track: Track, property: KeyframeProperty, cut: number): [Track, Track] {
  const before = track.filter(({ t }) => t <= cut + EPSILON)
  const after = track.filter(({ t }) => t >= cut - EPSILON)
  const shifted = (part: Track) => part.map(keyframe => ({ ...keyframe, t: Math.max(0, keyframe.t - cut) }))
  const [from, to] = [before.at(-1), after[0]]
  if (!from || !to || from.value === to.value)
    return [from ? before : after.slice(0, 1), shifted(to ? after : before.slice(-1))]

  const value = (t: number) => valueAt(track, property, t)
  const tolerance = Math.abs(to.value - from.value) * TOLERANCE
  /** A piece of an eased way is seldom one of the easings: it is halved until each piece is close to one. */
  const trace = (start: number, end: number, room: number): Track => {
    if (from.easing === 'hold') return [{ t: start, value: from.value, easing: 'hold' }]
    const [first, rise] = [value(start), value(end) - value(start)]
    const easing = (['linear', 'easeIn', 'easeOut', from.easing] as const).find(easing =>
      SAMPLES.every(p => Math.abs(first + rise * ease(easing, p) - value(start + (end - start) * p)) <= tolerance),
    )
    if (easing || room < 2 || end - start < SHORTEST_STEP)
      return [{ t: start, value: first, easing: easing ?? 'linear' }]
    const head = trace(start, (start + end) / 2, Math.floor(room / 2))
    return [...head, ...trace((start + end) / 2, end, room - head.length)]
  }
  return [
    [
      ...before.slice(0, -1),
      ...trace(from.t, cut, limits.keyframes - before.length),
      { t: cut, value: value(cut), easing: 'linear' },
    ],
    shifted([...trace(cut, to.t, limits.keyframes - after.length), ...after]),
  ]
}
