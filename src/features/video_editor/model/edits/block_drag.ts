// What dragging a block of a timeline's lane does to the document.
import { limits } from '~/zolvane_video_engine/project/limits'
import { clipLength } from '~/zolvane_video_engine/project/timeline'
import type { EditorDoc } from '../editor_doc'
import { audioClipById, muteById, overlayById, textById, videoOverlayById } from '../lookups'
import type { EditorSelection } from '../selection'
import { moveAudioClip, pieceLength, trimAudioEnd, trimAudioStart } from './audio_edits'
import { moveMuteRange, setMuteRange } from './mute_edits'
import { moveOverlay, overlayEnd, setOverlayRange } from './overlay_edits'
import { moveText, setTextRange } from './text_edits'
import { moveVideoOverlayTo, trimVideoOverlayEndTo, trimVideoOverlayStartTo } from './video_overlay_edits'

/** Where the finger holds the block. */
export type Grip = 'body' | 'start' | 'end'

/**
 * Applies a whole drag: `doc` is the document before it, and `seconds` is how far the finger has moved since. If each
 * small move were applied by itself, the block would fall behind the finger, because times are rounded to 0.01 s.
 */
export function dragBlock(doc: EditorDoc, { kind, id }: EditorSelection, grip: Grip, seconds: number): EditorDoc {
  if (seconds === 0) return doc
  const dragged = ({ start, end }: { start: number; end: number }) =>
    grip === 'start' ? { start: Math.min(start + seconds, end - limits.minLayer), end } : { start, end: end + seconds }

  if (kind === 'text' || kind === 'mute') {
    const [find, move, setRange] =
      kind === 'text'
        ? ([textById, moveText, setTextRange] as const)
        : ([muteById, moveMuteRange, setMuteRange] as const)
    const range = find(doc, id)
    if (!range) return doc
    const { start, end } = dragged(range)
    return grip === 'body' ? move(doc, id, range.start + seconds) : setRange(doc, id, start, end)
  }
  const overlay = kind === 'overlay' && overlayById(doc, id)
  if (overlay) {
    if (grip === 'body') return moveOverlay(doc, id, overlay.start + seconds)
    const { start, end } = dragged({ start: overlay.start, end: overlayEnd(doc, overlay) })
    return setOverlayRange(doc, id, start, end)
  }
  const inset = kind === 'pip' && videoOverlayById(doc, id)
  if (inset) {
    if (grip === 'end') return trimVideoOverlayEndTo(doc, id, inset.start + clipLength(inset.clip) + seconds)
    return (grip === 'body' ? moveVideoOverlayTo : trimVideoOverlayStartTo)(doc, id, inset.start + seconds)
  }
  const piece = kind === 'audio' && audioClipById(doc, id)
  if (!piece) return doc
  if (grip === 'end') return trimAudioEnd(doc, id, piece.timelineStart + pieceLength(piece) + seconds)
  return (grip === 'body' ? moveAudioClip : trimAudioStart)(doc, id, piece.timelineStart + seconds)
}

/** Returns the drag's result. A moved sound snaps to the playhead; a trimmed one must stay in step with the picture. */
export function dropBlock(doc: EditorDoc, selection: EditorSelection, grip: Grip, seconds: number, playhead: number) {
  const piece = selection.kind === 'audio' && grip === 'body' && seconds !== 0 && audioClipById(doc, selection.id)
  return piece
    ? moveAudioClip(doc, piece.id, piece.timelineStart + seconds, playhead)
    : dragBlock(doc, selection, grip, seconds)
}
