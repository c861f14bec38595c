import { ZButton } from '~/design_system/buttons/z_button'
import { ZSwitchRow } from '~/design_system/choices/z_switch'
import { ZTextField } from '~/design_system/fields/z_text_field'
import IconSparkle from '~icons/ic/round-auto-awesome'
import IconText from '~icons/ic/round-text-fields'
import { ComposeSection, type StepProps } from './compose_section'

export function ComposeTextStep({ composer, state, isEditable }: StepProps) {
  const { form, isSuggesting } = state
  const hasCaption = form.caption.trim() !== ''
  return (
    <ComposeSection title="متن پست" icon={IconText} subtitle="گام ۲ از ۳ — عنوان و کپشن">
      <div data-problem="title">
        <ZTextField
          label="عنوان پست"
          hint="مثلاً معرفی آپارتمان ۱۲۰ متری پونک"
          value={form.title}
          errorText={state.problems.title}
          textInputAction="next"
          enabled={isEditable}
          onChanged={title => composer.edit({ title }, title.trim() !== '' && 'title')}
        />
      </div>
      <ZTextField
        label="کپشن"
        hint="متن پست را اینجا بنویسید یا از موتور محتوا پیشنهاد بگیرید"
        kind="multiline"
        value={form.caption}
        enabled={isEditable}
        onChanged={caption => composer.edit({ caption })}
      />
      <div className="flex flex-col gap-2 rounded-md border bg-surface-subtle p-3">
        <ZSwitchRow
          title="اعمال تنظیمات برند و لحن نوشتاری"
          subtitle="هویت برند، CTA، طول جمله و لحن ذخیره‌شده در پرامپت این پست استفاده می‌شود."
          value={state.usesBrandVoice}
          onChanged={isEditable ? usesBrandVoice => composer.update({ usesBrandVoice }) : null}
        />
        <ZButton
          label={isSuggesting ? 'در حال تولید متن…' : 'پیشنهاد متن با هوش مصنوعی'}
          icon={IconSparkle}
          variant="outline"
          expand
          wrap
          loading={isSuggesting}
          onPressed={isEditable && hasCaption ? composer.suggest : null}
        />
        {!hasCaption && (
          <p className="text-body-small">ابتدا کپشن خودتان را بنویسید تا هوش مصنوعی آن را بازنویسی کند.</p>
        )}
      </div>
    </ComposeSection>
  )
}
