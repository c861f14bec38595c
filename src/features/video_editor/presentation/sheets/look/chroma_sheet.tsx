import { ZColorField } from '~/design_system/fields/z_color_field'
import type { Navigator } from '~/platform/navigation/navigator'
import { type ClipChroma, defaultChroma } from '~/zolvane_video_engine/project/look'
import type { EditorController } from '../../../model/editor_controller'
import { setChroma } from '../../../model/edits/look_edits'
import { layerClipById } from '../../../model/lookups'
import { EditorChoice } from '../kit/editor_choice'
import { HundredthsSlider } from '../kit/live_slider'
import { EditorSectionLabel } from '../kit/sheet_parts'
import { showToolSheet } from '../kit/tool_sheet'

const STATES = [
  { value: false, label: 'خاموش' },
  { value: true, label: 'حذف رنگ پس‌زمینه' },
]
const SCREENS = [
  { value: '#00ff00', label: 'سبز' },
  { value: '#0000ff', label: 'آبی' },
]
const SLIDERS = [
  { field: 'similarity', label: 'شباهت رنگ', max: 0.7 },
  { field: 'smoothness', label: 'نرمی لبه', max: 0.4 },
  { field: 'spill', label: 'حذف انعکاس رنگ', max: 1 },
] as const

export function showChromaSheet(nav: Navigator, editor: EditorController, id: string) {
  function controls(chroma: ClipChroma) {
    const setColor = (color: string) =>
      editor.apply(setChroma(editor.doc, id, { ...chroma, color: color.toLowerCase() }))
    return (
      <>
        <EditorSectionLabel text="رنگ پس‌زمینه" />
        <EditorChoice options={SCREENS} value={chroma.color.toLowerCase()} onChanged={setColor} />
        <ZColorField label="رنگ دیگر" value={chroma.color} onChanged={setColor} />
        {SLIDERS.map(({ field, ...slider }) => (
          <HundredthsSlider
            key={field}
            {...slider}
            editor={editor}
            value={chroma[field]}
            min={0}
            edit={(doc, value) => setChroma(doc, id, { ...chroma, [field]: value })}
          />
        ))}
      </>
    )
  }

  return showToolSheet(nav, editor, {
    title: 'پرده سبز',
    subtitle: 'رنگ پس‌زمینه شفاف می‌شود',
    select: doc => layerClipById(doc, id),
    build: ({ chroma }) => (
      <>
        <EditorChoice
          options={STATES}
          value={chroma !== null}
          onChanged={isOn => editor.apply(setChroma(editor.doc, id, isOn ? defaultChroma : null))}
        />
        {chroma && controls(chroma)}
        <p className="mt-2 text-body-small">
          جای رنگ حذف‌شده سیاه می‌شود و در گذر بین کلیپ‌ها، کلیپ زیرین از آن دیده می‌شود.
        </p>
      </>
    ),
  })
}
