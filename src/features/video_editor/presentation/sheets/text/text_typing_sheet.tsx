import type { Navigator } from '~/platform/navigation/navigator'
import type { EditorController } from '../../../model/editor_controller'
import { MIN_TYPING, setTextTyping, typingUnitLabels } from '../../../model/edits/text_edits'
import { textById } from '../../../model/lookups'
import { EditorChoice } from '../kit/editor_choice'
import { SecondsSlider } from '../kit/live_slider'
import { showToolSheet } from '../kit/tool_sheet'

const UNITS = [
  { value: null, label: 'بدون تایپ' },
  { value: 'letters', label: typingUnitLabels.letters },
  { value: 'words', label: typingUnitLabels.words },
] as const

export function showTextTypingSheet(nav: Navigator, editor: EditorController, id: string) {
  return showToolSheet(nav, editor, {
    title: 'تایپ',
    subtitle: 'متن حرف‌به‌حرف یا کلمه‌به‌کلمه ظاهر می‌شود',
    select: doc => textById(doc, id),
    build: ({ typing, start, end }) => (
      <>
        <EditorChoice
          options={UNITS}
          value={typing?.unit ?? null}
          onChanged={unit => editor.apply(setTextTyping(editor.doc, id, unit))}
          gap="gap-1"
        />
        {typing && (
          <SecondsSlider
            editor={editor}
            label="مدت تایپ"
            value={typing.duration}
            min={MIN_TYPING}
            max={end - start}
            edit={(doc, seconds) => setTextTyping(doc, id, typing.unit, seconds)}
          />
        )}
      </>
    ),
  })
}
