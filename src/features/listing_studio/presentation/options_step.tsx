import { DECOR_STYLES } from '~/core/ai_tools/decor_styles'
import { countCodePoints } from '~/core/utils/characters'
import { toPersianDigits } from '~/core/utils/number'
import { ZSegmented } from '~/design_system/choices/z_segmented'
import { ZCard } from '~/design_system/content/z_card'
import { ZStepHeader } from '~/design_system/content/z_step_header'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { useStore } from '~/platform/state/store'
import { MAX_INSTRUCTIONS_LENGTH } from '../domain/studio_selection'
import type { StepProps } from './step_props'

export function OptionsStep({ studio, isEditable }: StepProps) {
  const { kind, style, instructions } = useStore(studio)
  return (
    <ZCard className="flex flex-col gap-2">
      <ZStepHeader step={3} title="تنظیمات" className="mb-1" />
      {kind === 'furniture' ? (
        <>
          <p className="text-label-large">سبک چیدمان</p>
          <ZSegmented
            semanticLabel="سبک چیدمان"
            options={DECOR_STYLES}
            value={style}
            onChanged={isEditable ? studio.selectStyle : null}
          />
          <p className="text-body-small">
            چیدمان بر اساس سبک انتخاب‌شده انجام می‌شود؛ توضیح تکمیلی فعلاً در دکور اعمال نمی‌شود. عکس اصلی فایل حفظ می‌شود.
          </p>
        </>
      ) : (
        <>
          {kind === 'listing_tour' && (
            <p className="text-body-small">تور به‌صورت ویدیوی معرفی ملک با مجری تولیدشده ساخته می‌شود.</p>
          )}
          <ZTextField
            kind="multiline"
            label="توضیح تکمیلی (اختیاری)"
            hint="مثلاً نور گرم‌تر و فضای روشن‌تر"
            value={instructions}
            onChanged={studio.setInstructions}
            maxLength={MAX_INSTRUCTIONS_LENGTH}
            enabled={isEditable}
          />
          <p className="text-end text-body-small">
            {toPersianDigits(`${countCodePoints(instructions)} از ${MAX_INSTRUCTIONS_LENGTH}`)}
          </p>
        </>
      )}
    </ZCard>
  )
}
