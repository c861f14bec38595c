import { ZButton } from '~/design_system/buttons/z_button'
import { ZChip } from '~/design_system/choices/z_chip'
import type { Navigator } from '~/platform/navigation/navigator'
import { clipLength } from '~/zolvane_video_engine/project/timeline'
import IconHorizontalRule from '~icons/ic/round-horizontal-rule'
import { sameCurve, speedTemplates } from '../../../model/curve_edits'
import type { EditorController } from '../../../model/editor_controller'
import { setSpeedPoints } from '../../../model/edits/clip_edits'
import { clipById } from '../../../model/lookups'
import { faSeconds } from '../../../model/number_texts'
import { ChipWrap, EditorStatus } from '../kit/sheet_parts'
import { showToolSheet } from '../kit/tool_sheet'
import { SpeedGraph } from './speed_graph'

export function showSpeedCurveSheet(nav: Navigator, editor: EditorController, id: string) {
  return showToolSheet(nav, editor, {
    title: 'منحنی سرعت',
    subtitle: 'سرعت درون کلیپ تند و کند می‌شود؛ صدا زیر و بمی خود را نگه می‌دارد',
    select: doc => clipById(doc, id),
    build: clip => (
      <>
        <ChipWrap gap="gap-1">
          {speedTemplates.map(({ label, points }) => (
            <ZChip
              key={label}
              label={label}
              selected={clip.speedPoints !== null && sameCurve(clip.speedPoints, points)}
              onSelected={() => editor.apply(setSpeedPoints(editor.doc, id, points))}
            />
          ))}
        </ChipWrap>
        <SpeedGraph editor={editor} clip={clip} />
        <EditorStatus className="mb-3">
          {`طول کلیپ: ${faSeconds(clip.sourceEnd - clip.sourceStart)} ثانیه از فایل ← ${faSeconds(clipLength(clip))} ثانیه در ویدیو`}
        </EditorStatus>
        {clip.speedPoints && (
          <ZButton
            label="برداشتن منحنی"
            variant="ghost"
            icon={IconHorizontalRule}
            onPressed={() => editor.apply(setSpeedPoints(editor.doc, id, null))}
          />
        )}
      </>
    ),
  })
}
