import { faNumber } from '~/core/utils/number'
import { ZSwatches } from '~/design_system/choices/z_swatches'
import { ZSwitchRow } from '~/design_system/choices/z_switch'
import { showZDraggableSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import type { TextClip } from '~/zolvane_video_engine/project/video_project'
import type { EditorController } from '../../../model/editor_controller'
import { updateText } from '../../../model/edits/text_edits'
import { textById } from '../../../model/lookups'
import { EditorChoice } from '../kit/editor_choice'
import { LiveSlider } from '../kit/live_slider'
import { EditorSectionLabel, EditorSheetBody } from '../kit/sheet_parts'
import { Live } from '../kit/tool_sheet'
import { percentText } from '../kit/value_texts'

const FONTS = [
  { value: 'vazirmatn', label: 'وزیرمتن' },
  { value: 'naskh', label: 'نوتو نسخ' },
] as const

const COLORS = [
  { hex: '#FFFFFF', name: 'سفید' },
  { hex: '#111827', name: 'سیاه' },
  { hex: '#FACC15', name: 'زرد' },
  { hex: '#FDE68A', name: 'طلایی' },
  { hex: '#EF4444', name: 'قرمز' },
  { hex: '#22C55E', name: 'سبز' },
  { hex: '#3B82F6', name: 'آبی' },
  { hex: '#0F172A', name: 'سرمه‌ای' },
]

export async function showTextStyleSheet(nav: Navigator, editor: EditorController, id: string) {
  const build = (text: TextClip) => <TextStyle editor={editor} text={text} />
  await showZDraggableSheet(nav, () => <Live editor={editor} select={doc => textById(doc, id)} build={build} />, {
    title: 'سبک متن',
    snapSizes: [0.55, 0.92],
    isPanel: true,
  })
  editor.settle()
}

function TextStyle({ editor, text }: { editor: EditorController; text: TextClip }) {
  const apply = (change: Partial<TextClip>) => editor.apply(updateText(editor.doc, { ...text, ...change }))
  const swatches = (name: string, field: 'color' | 'backgroundColor' | 'outlineColor') => (
    <ZSwatches colors={COLORS} name={name} selected={text[field]} onPick={hex => apply({ [field]: hex })} />
  )
  return (
    <EditorSheetBody>
      <EditorSectionLabel text="فونت" />
      <EditorChoice options={FONTS} value={text.font} onChanged={font => apply({ font })} />
      <LiveSlider
        editor={editor}
        label="اندازه"
        valueText={faNumber(text.fontSize)}
        value={text.fontSize}
        min={8}
        max={24}
        divisions={16}
        edit={(doc, fontSize) => updateText(doc, { ...text, fontSize })}
      />
      <EditorSectionLabel text="رنگ متن" />
      {swatches('رنگ متن', 'color')}
      <EditorSectionLabel text="کادر پشت متن" />
      {swatches('رنگ کادر', 'backgroundColor')}
      <LiveSlider
        editor={editor}
        label="پررنگی کادر"
        valueText={text.backgroundOpacity === 0 ? 'بدون کادر' : percentText(text.backgroundOpacity)}
        value={text.backgroundOpacity}
        min={0}
        max={1}
        divisions={20}
        edit={(doc, backgroundOpacity) => updateText(doc, { ...text, backgroundOpacity })}
      />
      <EditorSectionLabel text="جلوه" />
      <ZSwitchRow title="سایه" value={text.shadow} onChanged={shadow => apply({ shadow })} />
      <ZSwitchRow
        title="دورخط"
        value={text.outlineColor !== ''}
        onChanged={isOn => apply({ outlineColor: isOn ? '#000000' : '' })}
      />
      {text.outlineColor && swatches('رنگ دورخط', 'outlineColor')}
      <p className="mt-2 text-body-small">برای جابه‌جایی، متن را روی پیش‌نمایش بکشید.</p>
    </EditorSheetBody>
  )
}
