// A layer stores no preset's name, only keyframes: the presets are recognised in them, taken out, and put in anew.
// They move the layer about its own place and size, so that an inset stays in its corner.
import {
  type AnimationPreset,
  animationPresets,
  clipKeyframeTracks,
  olderPreset,
  type PresetKind,
  presetById,
  presetKinds,
  presetTracks,
} from '~/zolvane_video_engine/project/animation_presets'
import {
  buildTracks,
  type Keyframe,
  type KeyframeProperty,
  keyframeProperties,
  restPose,
  type Track,
  type Tracks,
} from '~/zolvane_video_engine/project/keyframes'
import { clipLength } from '~/zolvane_video_engine/project/timeline'
import type { MainClip, TextClip } from '~/zolvane_video_engine/project/video_project'
import { addKeyframe, isMoving, restingTrack } from './keyframe_edits'

/** At most one of each kind. */
type Presets = readonly AnimationPreset[]

/** The id of the clip's preset of that kind, or ''. */
export function animationChoice(clip: MainClip, kind: PresetKind): string {
  return (chosen(clipKeyframeTracks(clip), kind, clipLength(clip)) ?? olderPreset(clip, kind))?.id ?? ''
}

export function textAnimationChoice(text: TextClip, kind: PresetKind): string {
  return chosen(text.tracks, kind, text.end - text.start)?.id ?? ''
}

/** Replaces the preset of that kind; '' only removes it. */
export function withPreset(tracks: Tracks, length: number, kind: PresetKind, id: string): Tracks {
  const found = recognise(tracks, length)
  let bare = without(tracks, found, length)
  const old = chosen(tracks, kind, length)
  if (old && !found.includes(old)) {
    const [mixed, own] = [bare, presetTracks(old, length)]
    bare = buildTracks(property => (mixed[property] ?? []).filter(a => !own[property]?.some(b => isAlike(a, b))))
  }
  const added = presetById(id)
  return dressed(
    bare,
    [...found.filter(preset => preset.kind !== kind), ...(added?.kind === kind ? [added] : [])],
    length,
  )
}

/** Keeps an exit at the end of a layer whose length changes. Left behind, it would hide all that follows it. */
export function retimePresets(tracks: Tracks, oldLength: number, length: number): Tracks {
  if (Math.abs(length - oldLength) < 1e-6) return tracks
  const found = recognise(tracks, oldLength)
  return found.length > 0 ? dressed(without(tracks, found, oldLength), found, length) : tracks
}

function chosen(tracks: Tracks, kind: PresetKind, length: number) {
  const exact = recognise(tracks, length).find(preset => preset.kind === kind)
  const loose = detectPreset(tracks, kind, length)
  return largest(
    [exact, loose].filter(preset => preset !== undefined),
    preset => propertiesOf([preset]).length,
  )
}

/** The preset whose keyframes all stand in the tracks, also among others that were set by hand. */
function detectPreset(tracks: Tracks, kind: PresetKind, length: number) {
  const matches = animationPresets.filter(preset => {
    if (preset.kind !== kind) return false
    const own = presetTracks(preset, length)
    return propertiesOf([preset]).every(property =>
      own[property]?.every(a => tracks[property]?.some(b => isAlike(a, b))),
    )
  })
  return largest(matches, preset => propertiesOf([preset]).length)
}

/** The presets that account for every keyframe of the properties that they move. */
function recognise(tracks: Tracks, length: number): Presets {
  const possible = animationPresets.filter(preset =>
    propertiesOf([preset]).every(property => isMoving(tracks[property])),
  )
  let sets: Presets[] = [[]]
  for (const kind of presetKinds) {
    const ofKind = possible.filter(preset => preset.kind === kind)
    sets = sets.flatMap(set => [set, ...ofKind.map(preset => [...set, preset])])
  }
  const fitting = sets.filter(set =>
    propertiesOf(set).every(property => restOf(tracks, set, property, length) !== null),
  )
  return largest(fitting, set => set.flatMap(preset => propertiesOf([preset])).length) ?? []
}

/** The value about which the presets move the property; null when its track is not theirs. */
function restOf(tracks: Tracks, presets: Presets, property: KeyframeProperty, length: number) {
  const track = tracks[property] ?? []
  const plain = movement(presets, property, restPose[property], length)
  if (plain.length !== track.length) return null
  const index = Math.max(
    0,
    plain.findIndex(({ value }) => value !== 0),
  )
  const [actual = 0, expected = 0] = [track[index]?.value, plain[index]?.value]
  const rest = Math.round((isFactor(property) ? actual / expected : actual - expected) * 1e9) / 1e9
  const isTheirs = plain.every((keyframe, at) => {
    const own = track[at]
    return (
      own?.easing === keyframe.easing && isAlike(own, { ...keyframe, value: combined(property, rest, keyframe.value) })
    )
  })
  return isTheirs ? rest : null
}

function without(tracks: Tracks, presets: Presets, length: number): Tracks {
  const moved = propertiesOf(presets)
  return buildTracks(property => {
    const rest = moved.includes(property) ? restOf(tracks, presets, property, length) : null
    return rest === null ? (tracks[property] ?? []) : restingTrack(property, rest)
  })
}

function dressed(tracks: Tracks, presets: Presets, length: number): Tracks {
  const moved = propertiesOf(presets)
  return buildTracks(property => {
    const track = tracks[property] ?? []
    if (!moved.includes(property)) return track
    if (track.length < 2) return movement(presets, property, track[0]?.value ?? restPose[property], length)
    const added = movement(presets, property, restPose[property], length)
    return added.reduce((merged: Track, keyframe) => addKeyframe(merged, keyframe, property), track)
  })
}

/** Where presets share a property, the one for the whole layer runs from the entrance's end to the exit's start. */
function movement(presets: Presets, property: KeyframeProperty, rest: number, length: number): Track {
  const [entrance, exit, whole] = presetKinds.map(kind => {
    const preset = presets.find(it => it.kind === kind && moves(it, property))
    return preset && presetTracks(preset, length)[property]
  })
  const about = (track: Track, base: number) => track.map(it => ({ ...it, value: combined(property, base, it.value) }))
  const [start, end] = whole ?? []
  if (!start || !end) return about([...(entrance ?? []), ...(exit ?? [])], rest)
  const head = entrance
    ? about(entrance, start.value).map((it, at) => (at ? { ...it, easing: start.easing } : it))
    : [start]
  return about([...head, ...(exit ? about(exit, end.value) : [end])], rest)
}

const isFactor = (property: KeyframeProperty) => restPose[property] === 1
const combined = (property: KeyframeProperty, a: number, b: number) => (isFactor(property) ? a * b : a + b)
const isAlike = (a: Keyframe, b: Keyframe) => Math.abs(a.t - b.t) <= 0.02 && Math.abs(a.value - b.value) <= 0.001
const moves = ({ from, to }: AnimationPreset, property: KeyframeProperty) => property in from || property in to

function propertiesOf(presets: Presets) {
  return keyframeProperties.filter(property => presets.some(preset => moves(preset, property)))
}

/** The first of equals. */
function largest<T>(items: readonly T[], sizeOf: (item: T) => number): T | undefined {
  return items.toSorted((a, b) => sizeOf(b) - sizeOf(a))[0]
}
