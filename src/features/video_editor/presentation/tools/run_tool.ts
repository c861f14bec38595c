import { ZToast } from '~/design_system/overlays/z_toast'
import type { MainClip } from '~/zolvane_video_engine/project/video_project'
import type { EditorDoc } from '../../model/editor_doc'
import type { EditorTool } from '../../model/editor_tools'
import { removeAudioClip, splitAudioClip } from '../../model/edits/audio_edits'
import { removeMuteRange } from '../../model/edits/mute_edits'
import { removeOverlay } from '../../model/edits/overlay_edits'
import { duplicateText, removeText, splitText } from '../../model/edits/text_edits'
import { duplicateClip, removeClip, splitClip } from '../../model/edits/track_edits'
import { duplicateVideoOverlay, removeVideoOverlay, splitVideoOverlayAt } from '../../model/edits/video_overlay_edits'
import { newId } from '../../model/new_id'
import { limitNotice } from '../../model/notices'
import { limitText } from '../../model/number_texts'
import type { SelectionKind } from '../../model/selection'
import { applyTemplate } from '../../model/templates'
import type { EditorSession } from '../session/editor_session'
import * as sheets from '../sheets/tool_sheets'
import { addAudio, addFrozenFrame, addImageOverlay, addInsetVideo, addMedia } from './add_media'
import { addMute, addTextLayer, applyOr, extractSound, OUTSIDE_CLIP } from './quick_edits'
import { runReverse } from './reverse_flow'

/** The types ask for an action for every entry of the catalogue. */
type Actions = { [Kind in SelectionKind]: Record<Extract<EditorTool, { kind: Kind }>['id'], () => unknown> }

export async function runTool(session: EditorSession, { kind, id }: EditorTool): Promise<void> {
  if (!session.isEnabled || kind !== session.editor.state.selection.kind) return
  const actions: Record<string, () => unknown> = actionsOf(session)[kind]
  await actions[id]?.()
}

/** On the document, the selection and the playhead of this moment. One table, and therefore long. */
function actionsOf(session: EditorSession): Actions {
  const { editor, limit, playback } = session
  const { nav } = session.page
  const { capabilities } = session.state
  const {
    doc,
    selection: { id },
  } = editor.state
  const position = editor.playhead.state.seconds
  const frameOf = (clip: MainClip) => pictureOf(session, clip)
  const sheet = (show: typeof sheets.showSpeedSheet) => () => show(nav, editor, id)
  const edit = (changed: EditorDoc | null, refusal: string | null = null) => applyOr(editor, changed, refusal)
  const look = { filter: () => sheets.showFilterSheet(nav, editor, id, frameOf), mask: sheet(sheets.showMaskSheet) }
  const anyVideo = {
    ...look,
    speed: sheet(sheets.showSpeedSheet),
    zoom: sheet(sheets.showZoomSheet),
    fade: sheet(sheets.showFadeSheet),
    chroma: sheet(sheets.showChromaSheet),
    volume: sheet(sheets.showClipVolumeSheet),
  }
  return {
    none: {
      media: () => addMedia(session),
      text() {
        const textId = addTextLayer(editor)
        return textId && sheets.showTextEditSheet(nav, editor, textId)
      },
      captions: () => sheets.showCaptionSheet(nav, editor),
      overlay: () => addImageOverlay(session),
      pip: () => addInsetVideo(session),
      audio: () => addAudio(session),
      mute: () => addMute(editor, position),
      format: () => sheets.showFormatSheet(nav, editor),
      async template() {
        const template = await sheets.showTemplateSheet(nav, capabilities)
        if (!template || !session.isLive) return
        editor.apply(applyTemplate(editor.doc, template, capabilities, newId('text')))
        ZToast.success(`قالب «${template.name}» اعمال شد.`)
      },
    },
    clip: {
      ...anyVideo,
      split: () => edit(splitClip(doc, id, newId('clip'), position), OUTSIDE_CLIP),
      speedCurve: sheet(sheets.showSpeedCurveSheet),
      duration: () => sheets.showPhotoDurationSheet(nav, editor, id, limit),
      animation: () =>
        sheets.showAnimationSheet(nav, editor, id, { frameOf, motionBlur: capabilities.features.has('motionBlur') }),
      keyframes: () => sheets.showKeyframeSheet(nav, editor, id, capabilities, playback.seek),
      freeze: () => addFrozenFrame(session, id, position),
      reverse: () => runReverse(session, id),
      extract: () => extractSound(editor, id),
      duplicate: () =>
        edit(
          duplicateClip(doc, id, newId('clip'), limit),
          `کپی این کلیپ از حد مجاز تعداد یا ${limitText(limit)} ثانیه بیشتر می‌شود.`,
        ),
      delete: () => edit(removeClip(doc, id)) && ZToast.info('کلیپ حذف شد؛ با «برگرداندن» برمی‌گردد.'),
    },
    transition: { transition: () => sheets.showTransitionSheet(nav, editor, id, capabilities, frameOf) },
    text: {
      ...look,
      textEdit: sheet(sheets.showTextEditSheet),
      textStyle: sheet(sheets.showTextStyleSheet),
      typing: sheet(sheets.showTextTypingSheet),
      textMotion: sheet(sheets.showTextMotionSheet),
      split: () =>
        edit(
          splitText(doc, id, newId('text'), position),
          limitNotice(doc, 'textClips') ?? 'نشانگر را داخل بازهٔ همین متن بگذارید.',
        ),
      duplicate: () => edit(duplicateText(doc, id, newId('text')), limitNotice(doc, 'textClips')),
      delete: () => edit(removeText(doc, id)),
    },
    overlay: { overlayEdit: sheet(sheets.showOverlaySheet), delete: () => edit(removeOverlay(doc, id)) },
    pip: {
      ...anyVideo,
      split: () =>
        edit(
          splitVideoOverlayAt(doc, id, newId('pip'), position),
          limitNotice(doc, 'videoOverlays') ?? 'نشانگر را داخل همین ویدیو و دور از لبه‌هایش بگذارید.',
        ),
      pipPlace: sheet(sheets.showPipPlaceSheet),
      animation: () => sheets.showAnimationSheet(nav, editor, id, {}),
      duplicate: () => edit(duplicateVideoOverlay(doc, id, newId('pip'))),
      delete: () =>
        edit(removeVideoOverlay(doc, id)) && ZToast.info('ویدیوی روی ویدیو حذف شد؛ با «برگرداندن» برمی‌گردد.'),
    },
    audio: {
      audioVolume: sheet(sheets.showAudioSheet),
      audioFade: sheet(sheets.showAudioFadeSheet),
      audioEffect: sheet(sheets.showAudioEffectSheet),
      split: () =>
        edit(
          splitAudioClip(doc, id, newId('piece'), position),
          limitNotice(doc, 'audioClips') ?? 'نشانگر را داخل همین قطعهٔ صدا بگذارید.',
        ),
      delete: () => edit(removeAudioClip(doc, id)),
    },
    mute: { delete: () => edit(removeMuteRange(doc, id)) },
  }
}

/** For the cards of the sheets. */
function pictureOf({ filmstrips }: EditorSession, clip: MainClip): string | null {
  return clip.kind === 'image' ? clip.path : (filmstrips.frameAt(clip, clip.sourceStart + 0.5)?.path ?? null)
}
