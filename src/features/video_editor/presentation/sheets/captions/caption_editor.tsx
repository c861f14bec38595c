import { faNumber } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZListTile } from '~/design_system/content/z_list_tile'
import { ZVirtualRows } from '~/design_system/page/z_virtual_rows'
import { useNavigator } from '~/platform/navigation/page'
import { type CaptionStyle, type Captions, defaultCaptionStyle } from '~/zolvane_video_engine/project/video_project'
import IconDelete from '~icons/ic/round-delete-outline'
import type { EditorController } from '../../../model/editor_controller'
import type { EditorDoc } from '../../../model/editor_doc'
import { clearCaptions, setCaptionStyle, shiftCaptions } from '../../../model/edits/caption_edits'
import { faSeconds } from '../../../model/number_texts'
import { EditorChoice } from '../kit/editor_choice'
import { LiveSlider } from '../kit/live_slider'
import { ChipWrap, EditorSectionLabel } from '../kit/sheet_parts'
import { percentText } from '../kit/value_texts'
import { showWordSheet } from './word_sheet'

/** A preset replaces the whole style: what is not in `keys` takes its default value. */
const PRESETS: { label: string; keys: Partial<CaptionStyle> }[] = [
  { label: 'کلاسیک', keys: {} },
  { label: 'زرد با دورخط', keys: { highlightColor: '#FFD400', outlineColor: '#000000', shadow: false } },
  { label: 'کادر تیره', keys: { backgroundOpacity: 0.75, shadow: false, highlightColor: '#22D3EE' } },
  { label: 'سبز روشن', keys: { highlightColor: '#4ADE80', outlineColor: '#052E16' } },
]

const REVEALS = [
  { value: 'word', label: 'کلمه‌به‌کلمه' },
  { value: 'line', label: 'خط کامل' },
] as const

export function CaptionEditor({ editor, captions }: { editor: EditorController; captions: Captions }) {
  const nav = useNavigator()
  const { words, style } = captions
  const setStyle = (to: CaptionStyle) => editor.apply(setCaptionStyle(editor.doc, to))
  const shift = (seconds: number) => () => editor.apply(shiftCaptions(editor.doc, seconds))
  const of = (field: 'wordsPerLine' | 'fontSize' | 'y', format: (value: number) => string) => ({
    editor,
    value: style[field],
    valueText: format(style[field]),
    edit: (doc: EditorDoc, value: number) => setCaptionStyle(doc, { ...style, [field]: value }),
  })
  return (
    <>
      <ZVirtualRows items={words} rowHeight={68} className="-mx-4">
        {({ id, text, start, end }, index) => (
          <ZListTile
            key={id}
            title={text}
            subtitle={`${faSeconds(start, 2)} تا ${faSeconds(end, 2)}`}
            onTap={() => showWordSheet(nav, editor, index)}
          />
        )}
      </ZVirtualRows>
      <EditorSectionLabel text="جابه‌جایی همهٔ کلمه‌ها" />
      <div className="flex flex-wrap gap-x-2 *:grow">
        <ZButton label="۰٫۱ ثانیه زودتر" variant="secondary" onPressed={shift(-0.1)} />
        <ZButton label="۰٫۱ ثانیه دیرتر" variant="secondary" onPressed={shift(0.1)} />
      </div>
      <EditorSectionLabel text="سبک" />
      <ChipWrap gap="gap-2">
        {PRESETS.map(({ label, keys }) => (
          <ZChip
            key={label}
            label={label}
            selected={false}
            onSelected={() => setStyle({ ...defaultCaptionStyle, ...keys })}
          />
        ))}
      </ChipWrap>
      <EditorChoice options={REVEALS} value={style.reveal} onChanged={reveal => setStyle({ ...style, reveal })} />
      <LiveSlider {...of('wordsPerLine', faNumber)} label="کلمه در هر خط" min={1} max={8} divisions={7} />
      <LiveSlider {...of('fontSize', faNumber)} label="اندازه" min={8} max={24} divisions={16} />
      <LiveSlider {...of('y', percentText)} label="جای عمودی" min={0.1} max={0.9} />
      <ZButton
        label="حذف زیرنویس"
        variant="ghost"
        icon={IconDelete}
        onPressed={() => editor.apply(clearCaptions(editor.doc))}
        className="mt-3"
      />
    </>
  )
}
