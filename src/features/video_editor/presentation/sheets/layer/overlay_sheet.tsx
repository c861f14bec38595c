import type { Navigator } from '~/platform/navigation/navigator'
import IconCircle from '~icons/ic/outline-circle'
import IconSquare from '~icons/ic/round-crop-square'
import type { EditorController } from '../../../model/editor_controller'
import { docDuration } from '../../../model/editor_doc'
import { overlayEnd, setOverlayRange, updateOverlay } from '../../../model/edits/overlay_edits'
import { overlayById } from '../../../model/lookups'
import { faClock } from '../../../model/number_texts'
import { EditorChoice } from '../kit/editor_choice'
import { LiveSlider } from '../kit/live_slider'
import { EditorSectionLabel } from '../kit/sheet_parts'
import { TimeRange } from '../kit/time_range'
import { showToolSheet } from '../kit/tool_sheet'
import { percentText } from '../kit/value_texts'

const SHAPES = [
  { value: 'circle', label: 'دایره', icon: IconCircle },
  { value: 'rect', label: 'مستطیل', icon: IconSquare },
] as const

const SLIDERS = [
  { field: 'width', label: 'اندازه', min: 0.05, max: 0.6 },
  { field: 'opacity', label: 'پررنگی', min: 0.1, max: 1 },
] as const

export function showOverlaySheet(nav: Navigator, editor: EditorController, id: string) {
  return showToolSheet(nav, editor, {
    title: 'تنظیم تصویر روی ویدیو',
    subtitle: 'برای جابه‌جایی، تصویر را روی پیش‌نمایش بکشید',
    select: doc => overlayById(doc, id),
    build: overlay => {
      const shownEnd = overlayEnd(editor.doc, overlay)
      return (
        <>
          <EditorSectionLabel text="شکل" />
          <EditorChoice
            options={SHAPES}
            value={overlay.shape}
            onChanged={shape => editor.apply(updateOverlay(editor.doc, { ...overlay, shape }))}
          />
          {SLIDERS.map(({ field, ...slider }) => (
            <LiveSlider
              key={field}
              {...slider}
              editor={editor}
              valueText={percentText(overlay[field])}
              value={overlay[field]}
              edit={(doc, value) => updateOverlay(doc, { ...overlay, [field]: value })}
            />
          ))}
          <TimeRange
            editor={editor}
            range={[overlay.start, shownEnd]}
            max={docDuration(editor.doc)}
            endText={overlay.end === null ? 'پایان ویدیو' : faClock(shownEnd)}
            edit={(doc, start, end) => setOverlayRange(doc, id, start, end)}
          />
        </>
      )
    },
  })
}
