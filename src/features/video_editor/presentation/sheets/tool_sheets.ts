export { showCaptionSheet } from './captions/caption_sheet'
export {
  showClipVolumeSheet,
  showFadeSheet,
  showPhotoDurationSheet,
  showSpeedSheet,
  showZoomSheet,
} from './clip/clip_sheets'
export { showSpeedCurveSheet } from './clip/speed_curve_sheet'
export { showTransitionSheet } from './clip/transition_sheet'
export { showOverlaySheet } from './layer/overlay_sheet'
export { showPipPlaceSheet } from './layer/pip_place_sheet'
export { showPortraitPicker } from './layer/portrait_picker'
export { showChromaSheet } from './look/chroma_sheet'
export { showFilterSheet } from './look/filter_sheet'
export { showMaskSheet } from './look/mask_sheet'
export { showAnimationSheet, showTextMotionSheet } from './motion/animation_sheets'
export { showKeyframeSheet } from './motion/keyframe_sheet'
export { showFormatSheet } from './project/format_sheet'
export { showTemplateSheet } from './project/template_sheet'
export { showAudioEffectSheet } from './sound/audio_effect_sheet'
export { showAudioFadeSheet, showAudioSheet } from './sound/audio_sheets'
export { showVoiceRecorderSheet } from './sound/voice_recorder_sheet'
export { showTextEditSheet } from './text/text_edit_sheet'
export { showTextStyleSheet } from './text/text_style_sheet'
export { showTextTypingSheet } from './text/text_typing_sheet'
