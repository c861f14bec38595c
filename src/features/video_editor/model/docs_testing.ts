import { type EngineCapabilities, engineFeatures } from '~/zolvane_video_engine/engine_capabilities'
import { transitionIds } from '~/zolvane_video_engine/project/transitions'
import { type AudioRole, type AudioSource, type MainClip, newClip } from '~/zolvane_video_engine/project/video_project'
import { type EditorDoc, emptyDoc, withProject } from './editor_doc'

export const fullEngine: EngineCapabilities = {
  canBuild: true,
  features: new Set(engineFeatures),
  transitions: new Set(transitionIds),
  maxDuration: 45,
}

export function video(id: string, seconds = 10, fields: Partial<MainClip> = {}): MainClip {
  return newClip({ id, path: `${id}.mp4`, sourceDuration: seconds, sourceEnd: seconds, ...fields })
}

export function photo(id: string): MainClip {
  return newClip({ id, path: `${id}.jpg`, kind: 'image' })
}

export function sound(id: string, duration = 4, role: AudioRole = 'music'): AudioSource {
  return { id, path: `${id}.mp3`, name: id, duration, volume: 1, role }
}

export function docOf(...clips: MainClip[]): EditorDoc {
  return withProject(emptyDoc, { clips })
}

/** Returns the result of an edit or a search. Fails the test if the edit was refused or nothing was found. */
export function given<T>(value: T | null | undefined): T {
  if (value === null || value === undefined) throw new Error('Refused, or not found')
  return value
}
