import { faNumber } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZChip } from '~/design_system/choices/z_chip'
import { ZToast } from '~/design_system/overlays/z_toast'
import { useStore } from '~/platform/state/store'
import IconCopy from '~icons/ic/round-content-copy'
import IconPaste from '~icons/ic/round-content-paste'
import {
  COVER_FONTS,
  type CoverFont,
  type CoverTextStyle,
  MAX_TEXT_SIZE,
  MIN_TEXT_SIZE,
  withStyleOf,
} from '../design/cover_model'
import { coverTextPresets } from '../design/cover_presets'
import type { StudioProps } from '../studio/cover_controller'
import { selectedText } from '../studio/cover_state'
import { PaintedCanvas } from '../studio/painted_canvas'
import { presetPainter } from '../studio/preview_painters'
import { OptionalColor, TextColor, TextSlider, TextSwitch, useTextField } from './text_controls'
import { sizeText } from './value_texts'

export function PresetsGroup({ studio }: StudioProps) {
  const copiedStyle = useStore(studio, state => state.copiedStyle)
  const apply = (style: CoverTextStyle) => studio.editText(text => withStyleOf(text, style))
  function copy() {
    studio.adjust({ copiedStyle: selectedText(studio.state) ?? null })
    ZToast.success('استایل کپی شد')
  }
  return (
    <>
      <div className="grid grid-cols-2 gap-3 pt-3">
        {coverTextPresets.map(({ id, label, style }) => (
          <ZPressable
            key={id}
            semanticLabel={`استایل ${label}`}
            testId={`cover-preset-${id}`}
            onTap={() => apply(style)}
            className="flex aspect-[1.35] flex-col gap-1 rounded-sm"
          >
            <span className="relative w-full flex-1 overflow-hidden rounded-sm">
              <PaintedCanvas studio={studio} painter={presetPainter(style)} />
            </span>
            <span className="w-full truncate text-center text-label-medium">{label}</span>
          </ZPressable>
        ))}
      </div>
      <div className="mt-3 flex flex-wrap gap-x-2">
        <ZButton label="کپی استایل" icon={IconCopy} variant="outline" size="sm" onPressed={copy} />
        <ZButton
          label="اعمال استایل کپی‌شده"
          icon={IconPaste}
          variant="outline"
          size="sm"
          onPressed={copiedStyle && (() => apply(copiedStyle))}
        />
      </div>
    </>
  )
}

export function FontGroup({ studio }: StudioProps) {
  const [current, setFont] = useTextField(studio, 'font')
  return (
    <>
      <div className="flex flex-wrap gap-x-2 pt-3">
        {(Object.keys(COVER_FONTS) as CoverFont[]).map(font => (
          <ZChip
            key={font}
            label={COVER_FONTS[font].label}
            selected={font === current}
            testId={`cover-font-${font}`}
            onSelected={() => setFont(font)}
          />
        ))}
      </div>
      <TextSlider
        studio={studio}
        field="sizePercent"
        label="اندازهٔ متن"
        min={MIN_TEXT_SIZE}
        max={MAX_TEXT_SIZE}
        divisions={34}
        format={sizeText}
      />
      <TextColor studio={studio} field="color" label="رنگ متن" />
      <TextSlider studio={studio} field="opacity" label="شفافیت متن و کادر" min={0.1} divisions={18} />
      <TextSlider studio={studio} field="x" label="مکان افقی" />
      <TextSlider studio={studio} field="y" label="مکان عمودی" />
    </>
  )
}

const degreesText = (degrees: number) => `${faNumber(degrees)}°`

export function ShadowGroup({ studio }: StudioProps) {
  return (
    <TextSwitch studio={studio} field="shadow" label="سایهٔ متن">
      <TextColor studio={studio} field="shadowColor" label="رنگ سایه" />
      <TextSlider studio={studio} field="shadowBlur" label="تاری سایه" divisions={20} />
      <TextSlider studio={studio} field="shadowDistance" label="فاصلهٔ سایه" divisions={50} />
      <TextSlider studio={studio} field="shadowAngle" label="جهت سایه" max={360} divisions={72} format={degreesText} />
    </TextSwitch>
  )
}

export function OutlineGroup({ studio }: StudioProps) {
  return (
    <OptionalColor studio={studio} field="outlineColor" title="دورخط" label="رنگ دورخط" initial="#000000">
      <TextSlider studio={studio} field="outlineWidth" label="ضخامت دورخط" min={0.02} max={0.5} divisions={24} />
    </OptionalColor>
  )
}

export function BoxGroup({ studio }: StudioProps) {
  return (
    <>
      <TextColor studio={studio} field="backgroundColor" label="رنگ کادر یا هایلایت" />
      <TextSlider studio={studio} field="backgroundOpacity" label="شفافیت کادر" divisions={20} />
      <TextSlider studio={studio} field="boxRadius" label="گردی گوشه‌ها" divisions={20} />
      <TextSwitch studio={studio} field="boxPerLine" label="کادر جدا برای هر خط" />
      <OptionalColor studio={studio} field="boxBorderColor" title="حاشیهٔ کادر" label="رنگ حاشیهٔ کادر" initial="#FFFFFF">
        <TextSlider
          studio={studio}
          field="boxBorderWidth"
          label="ضخامت حاشیهٔ کادر"
          min={0.02}
          max={0.3}
          divisions={14}
        />
      </OptionalColor>
    </>
  )
}

export function EffectsGroup({ studio }: StudioProps) {
  return (
    <>
      <OptionalColor
        studio={studio}
        field="gradientTo"
        title="گرادیان رنگی"
        label="رنگ پایین گرادیان"
        initial="#F97316"
      />
      <TextSlider studio={studio} field="glow" label="درخشش" divisions={20} />
    </>
  )
}
