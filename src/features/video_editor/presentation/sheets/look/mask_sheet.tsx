import { faNumber } from '~/core/utils/number'
import { ZSwitchRow } from '~/design_system/choices/z_switch'
import type { Navigator } from '~/platform/navigation/navigator'
import { type ClipMask, defaultMask } from '~/zolvane_video_engine/project/look'
import type { EditorController } from '../../../model/editor_controller'
import type { EditorDoc } from '../../../model/editor_doc'
import { setMask } from '../../../model/edits/look_edits'
import { layerClipById, textById } from '../../../model/lookups'
import { EditorChoice } from '../kit/editor_choice'
import { HundredthsSlider, LiveSlider } from '../kit/live_slider'
import { showToolSheet } from '../kit/tool_sheet'
import { signed } from '../kit/value_texts'

const SHAPES = [
  { value: null, label: 'بدون ماسک' },
  { value: 'circle', label: 'دایره' },
  { value: 'rect', label: 'مستطیل' },
  { value: 'linear', label: 'نیمه' },
  { value: 'band', label: 'نوار' },
] as const

/** For a main clip, an inset video or a text. */
export function showMaskSheet(nav: Navigator, editor: EditorController, id: string) {
  return showToolSheet(nav, editor, {
    title: 'ماسک',
    subtitle: 'بیرون شکل پنهان می‌شود',
    select: doc => layerClipById(doc, id) ?? textById(doc, id),
    build: ({ mask }) => (
      <>
        <EditorChoice
          options={SHAPES}
          value={mask?.shape ?? null}
          onChanged={shape => editor.apply(setMask(editor.doc, id, shape && { ...(mask ?? defaultMask), shape }))}
        />
        {mask && <MaskControls editor={editor} id={id} mask={mask} />}
      </>
    ),
  })
}

function MaskControls({ editor, id, mask }: { editor: EditorController; id: string; mask: ClipMask }) {
  const of = (field: Exclude<keyof ClipMask, 'shape' | 'invert'>) => ({
    editor,
    value: mask[field],
    edit: (doc: EditorDoc, value: number) => setMask(doc, id, { ...mask, [field]: value }),
  })
  return (
    <>
      {mask.shape !== 'linear' && <HundredthsSlider {...of('size')} label="اندازه" min={0.1} max={1.5} />}
      {mask.shape === 'rect' && <HundredthsSlider {...of('roundness')} label="گردی گوشه‌ها" min={0} max={1} />}
      <HundredthsSlider {...of('feather')} label="نرمی لبه" min={0} max={0.5} />
      <HundredthsSlider {...of('x')} label="جابه‌جایی افقی" min={-0.5} max={0.5} />
      <HundredthsSlider {...of('y')} label="جابه‌جایی عمودی" min={-0.5} max={0.5} />
      {mask.shape !== 'circle' && (
        <LiveSlider
          {...of('rotation')}
          label="چرخش"
          valueText={signed(`${faNumber(mask.rotation)}°`)}
          min={-180}
          max={180}
          divisions={360}
        />
      )}
      <ZSwitchRow
        title="معکوس"
        subtitle="داخل شکل پنهان شود"
        value={mask.invert}
        onChanged={invert => editor.apply(setMask(editor.doc, id, { ...mask, invert }))}
      />
    </>
  )
}
