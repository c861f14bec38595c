import { percentText } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZSliderRow } from '~/design_system/choices/z_slider_row'
import { ZSwitchRow } from '~/design_system/choices/z_switch'
import { ZColorField } from '~/design_system/fields/z_color_field'
import { useStore } from '~/platform/state/store'
import IconWand from '~icons/ic/round-auto-fix-high'
import IconUndo from '~icons/ic/round-undo'
import type { CoverPen } from '../design/cover_model'
import type { StudioProps } from '../studio/cover_controller'
import { sizeText } from './value_texts'

export function CoverPenPanel({ studio }: StudioProps) {
  const pen = useStore(studio, state => state.pen)
  const hasStrokes = useStore(studio, state => state.design.strokes.length > 0)
  const change = (fields: Partial<CoverPen>) => studio.adjust({ pen: { ...studio.state.pen, ...fields } })
  const undo = () => studio.edit({ strokes: studio.state.design.strokes.slice(0, -1) })
  return (
    <>
      <ZSwitchRow title="حالت نقاشی (کشیدن روی تصویر)" value={pen.enabled} onChanged={enabled => change({ enabled })} />
      <ZColorField label="رنگ قلم" value={pen.color} onChanged={color => change({ color })} />
      <ZSliderRow
        label="اندازهٔ قلم"
        valueText={sizeText(pen.widthPercent)}
        value={pen.widthPercent}
        min={0.5}
        max={10}
        divisions={19}
        onChanged={widthPercent => change({ widthPercent })}
      />
      <ZSliderRow
        label="شفافیت قلم"
        valueText={percentText(pen.opacity)}
        value={pen.opacity}
        min={0.1}
        max={1}
        divisions={18}
        onChanged={opacity => change({ opacity })}
      />
      <div className="mt-3 flex flex-wrap gap-x-2">
        <ZButton
          label="برگرداندن آخرین خط"
          icon={IconUndo}
          variant="outline"
          size="sm"
          onPressed={hasStrokes ? undo : null}
        />
        <ZButton
          label="پاک‌کردن همه"
          icon={IconWand}
          variant="outline"
          size="sm"
          onPressed={hasStrokes ? () => studio.edit({ strokes: [] }) : null}
        />
      </div>
      <p className="mt-3 text-body-small">
        {
          'نقاشی بالای تصویر و زیر همهٔ متن‌ها قرار می‌گیرد؛ برای سایه یا نوار رنگی پشت نوشته هم می‌توانید از آن استفاده کنید.'
        }
      </p>
    </>
  )
}
