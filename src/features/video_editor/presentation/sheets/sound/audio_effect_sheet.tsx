import { ZListTile } from '~/design_system/content/z_list_tile'
import type { ZIcon } from '~/design_system/z_icon'
import type { Navigator } from '~/platform/navigation/navigator'
import { type AudioEffect, audioEffects } from '~/zolvane_video_engine/project/video_project'
import IconArrowDown from '~icons/ic/round-arrow-downward'
import IconArrowUp from '~icons/ic/round-arrow-upward'
import IconCheck from '~icons/ic/round-check'
import IconGraphicEq from '~icons/ic/round-graphic-eq'
import IconLandscape from '~icons/ic/round-landscape'
import IconPhone from '~icons/ic/round-phone-in-talk'
import IconRobot from '~icons/ic/round-smart-toy'
import IconSurround from '~icons/ic/round-surround-sound'
import type { EditorController } from '../../../model/editor_controller'
import { setAudioEffect } from '../../../model/edits/audio_edits'
import { audioClipById } from '../../../model/lookups'
import { showToolSheet } from '../kit/tool_sheet'

const EFFECTS: Record<AudioEffect, { title: string; icon: ZIcon }> = {
  '': { title: 'بدون جلوه', icon: IconGraphicEq },
  chipmunk: { title: 'صدای نازک', icon: IconArrowUp },
  deep: { title: 'صدای کلفت', icon: IconArrowDown },
  robot: { title: 'ربات', icon: IconRobot },
  echo: { title: 'پژواک', icon: IconSurround },
  cave: { title: 'غار', icon: IconLandscape },
  telephone: { title: 'تلفن', icon: IconPhone },
}

export function showAudioEffectSheet(nav: Navigator, editor: EditorController, id: string) {
  return showToolSheet(nav, editor, {
    title: 'جلوهٔ صدا',
    subtitle: 'روی همین قطعه اعمال می‌شود؛ پیش‌نمایش و خروجی یکسان‌اند',
    select: doc => audioClipById(doc, id),
    build: piece => (
      <ul className="-mx-4">
        {audioEffects.map(effect => (
          <li key={effect} aria-current={effect === piece.effect}>
            {effect === piece.effect ? (
              <ZListTile {...EFFECTS[effect]} trailing={<IconCheck className="size-5.5 text-accent-foreground" />} />
            ) : (
              <ZListTile {...EFFECTS[effect]} onTap={() => editor.apply(setAudioEffect(editor.doc, id, effect))} />
            )}
          </li>
        ))}
      </ul>
    ),
  })
}
