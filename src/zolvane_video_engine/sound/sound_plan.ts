import { limits } from '../project/limits'
import { clipLength, sequenceDuration, timelineStart, transitionOverlap } from '../project/timeline'
import { type AudioEffect, type MainClip, newClip, type VideoProject } from '../project/video_project'
import { pitchOf } from './effects'
import type { SoundRecipe } from './sound_messages'

export interface PlannedSound {
  readonly recipe: SoundRecipe
  readonly start: number
  readonly volume: number
  readonly fadeIn: number
  readonly fadeOut: number
  readonly effect: AudioEffect
  /** Only the videos' own sound is silent in mute ranges. */
  readonly obeysMuteRanges: boolean
}

/** Everything that can be heard in the video. */
export function soundPlan(project: VideoProject): PlannedSound[] {
  const { clips } = project
  const duration = sequenceDuration(clips)
  const recipeOf = ({ path, sourceStart, sourceEnd, speed, speedPoints }: MainClip, pitch = 1): SoundRecipe => {
    const clip = newClip({ id: '', path, sourceStart, sourceEnd, speed, speedPoints })
    // The sound is not cut at the video's current end. If it were, each trim of a clip would compute the music again.
    return { clip, length: Math.min(clipLength(clip), Math.max(duration, limits.duration)), pitch }
  }
  const ofVideo = (clip: MainClip, start: number, fadeIn = 0, fadeOut = 0): PlannedSound => {
    const volume = clip.kind === 'video' ? clip.volume : 0
    return { recipe: recipeOf(clip), start, volume, fadeIn, fadeOut, effect: '', obeysMuteRanges: true }
  }
  const pieces = project.audioClips.flatMap(({ sourceId, sourceStart, sourceEnd, ...piece }): PlannedSound[] => {
    const source = project.audioSources.find(({ id }) => id === sourceId)
    if (!source) return []
    const { timelineStart: start, fadeIn, fadeOut, effect } = piece
    const recipe = recipeOf(newClip({ id: '', path: source.path, sourceStart, sourceEnd }), pitchOf(effect))
    return [{ recipe, start, volume: source.volume, fadeIn, fadeOut, effect, obeysMuteRanges: false }]
  })
  return [
    ...clips.map((clip, index) =>
      ofVideo(clip, timelineStart(clips, index), transitionOverlap(clips, index), transitionOverlap(clips, index + 1)),
    ),
    ...project.videoOverlays.map(({ clip, start }) => ofVideo(clip, start)),
    ...pieces,
  ].filter(({ volume, start, recipe }) => volume > 0 && recipe.length > 0 && start < duration)
}
