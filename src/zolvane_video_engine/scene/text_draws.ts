import { characters } from '~/core/utils/characters'
import { textTracks } from '../project/animation_presets'
import { captionLineAt } from '../project/captions'
import { type Pose, poseAt, restPose } from '../project/keyframes'
import type { Captions, TextClip } from '../project/video_project'
import type { Draw, TextPicture } from './draw'

export function textDraw(layer: TextClip, t: number): Draw {
  const time = t - layer.start
  const picture = { text: layer.text, style: layer, shownLength: typedLength(layer, time), highlight: null }
  return {
    ...drawOf(`text ${layer.id}`, picture, poseAt(textTracks(layer), time)),
    grade: layer.grade,
    mask: layer.mask,
  }
}

export function captionDraws(captions: Captions, t: number): Draw[] {
  const line = captionLineAt(captions, t)
  if (!line) return []
  const { style } = captions
  const words = line.words.map(word => word.text)
  const lengthOf = (count: number) => words.slice(0, count).join(' ').length
  const active = { from: lengthOf(line.activeIndex), to: lengthOf(line.activeIndex + 1), color: style.highlightColor }
  const highlight = line.activeIndex < 0 ? null : active
  return [
    drawOf('captions', { text: words.join(' '), style, shownLength: lengthOf(line.shownCount), highlight }, restPose),
  ]
}

function drawOf(key: string, picture: Omit<TextPicture, 'kind'>, pose: Pose): Draw {
  return {
    key,
    picture: { kind: 'text', ...picture },
    poses: [pose],
    grade: null,
    mask: null,
    chroma: null,
    passage: null,
  }
}

/** Returns how much is typed. The first piece shows at once, and the last one before the typing time is over. */
function typedLength({ text, typing }: TextClip, time: number): number {
  if (!typing || time >= typing.duration) return text.length
  const pieces = typing.unit === 'words' ? (text.match(/\s*\S+/g) ?? []) : characters(text)
  return pieces.slice(0, Math.floor((time / typing.duration) * pieces.length) + 1).join('').length
}
