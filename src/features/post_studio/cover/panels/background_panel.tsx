import { ZButton } from '~/design_system/buttons/z_button'
import { ZSliderRow } from '~/design_system/choices/z_slider_row'
import { ZColorField } from '~/design_system/fields/z_color_field'
import { useStore } from '~/platform/state/store'
import IconAddPhoto from '~icons/ic/outline-add-photo-alternate'
import type { StudioProps } from '../studio/cover_controller'
import { VIDEO_FAILED_MESSAGE } from '../studio/cover_state'
import { decimalText } from './value_texts'

const MODES = {
  banner: {
    help: 'متن‌ها را اضافه و انتخاب کنید، استایل بدهید و روی بوم جابه‌جا کنید؛ هر کدام مستقل از بقیه است. می‌توانید کاور را فقط روی دستگاه ذخیره کنید یا به پست اضافه کنید.',
    ownSource: 'color',
    label: 'رنگ ساده',
  },
  video: {
    help: 'کاور یک تصویر جداست و روی ویدیو نمی‌نشیند؛ ویدیو همچنان از همان اولین فریم پخش می‌شود و کاور فقط پیش از پخش و در صفحهٔ پروفایل دیده می‌شود.',
    ownSource: 'frame',
    label: 'فریمی از ویدیو',
  },
} as const

export function BackgroundPanel({ studio }: StudioProps) {
  const { mode } = studio.state
  const { help, ownSource, label } = MODES[mode]
  const source = useStore(studio, state => state.source)
  const background = useStore(studio, state => state.background)
  const isBusy = useStore(studio, state => state.isBusy)
  const hasVideoFailed = useStore(studio, state => state.hasVideoFailed)
  return (
    <>
      <p className="text-body-small">{help}</p>
      <div className="max-text-scale-150 mt-2 flex flex-wrap gap-x-2">
        <ZButton
          label={label}
          variant={source === ownSource ? 'primary' : 'outline'}
          aria-pressed={source === ownSource}
          className="min-w-max! flex-1"
          testId={`cover-source-${ownSource}`}
          onPressed={isBusy || hasVideoFailed ? null : () => studio.adjust({ source: ownSource })}
        />
        <ZButton
          label="تصویر دلخواه"
          icon={IconAddPhoto}
          variant={source === 'image' ? 'primary' : 'outline'}
          aria-pressed={source === 'image'}
          className="min-w-max! flex-1"
          testId="cover-source-image"
          onPressed={isBusy ? null : studio.pickImage}
        />
      </div>
      {mode === 'banner' && <ZColorField label="رنگ پس‌زمینه" value={background} onChanged={studio.setBackground} />}
      {hasVideoFailed && <p className="mt-2 text-destructive">{VIDEO_FAILED_MESSAGE}</p>}
      {source === 'frame' && <FrameSlider studio={studio} isEnabled={!isBusy} />}
    </>
  )
}

function FrameSlider({ studio, isEnabled }: StudioProps & { isEnabled: boolean }) {
  const length = useStore(studio, state => state.video?.seconds ?? 0)
  const seconds = useStore(studio, state => state.frameSeconds)
  if (length <= 0) return null
  return (
    <ZSliderRow
      label="لحظهٔ ویدیو"
      valueText={`${decimalText(seconds, 1)} ثانیه`}
      value={seconds}
      min={0}
      max={length}
      enabled={isEnabled}
      testId="cover-frame-time"
      onChanged={frameSeconds => studio.adjust({ frameSeconds })}
      onChangeEnd={studio.loadFrame}
    />
  )
}
