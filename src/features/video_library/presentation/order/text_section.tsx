import type { ReactNode } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZSection } from '~/design_system/content/z_section'
import { ZTextField, type ZTextFieldProps } from '~/design_system/fields/z_text_field'
import type { ZIcon } from '~/design_system/z_icon'
import { useStore } from '~/platform/state/store'
import IconCelebration from '~icons/ic/outline-celebration'
import IconNote from '~icons/ic/outline-edit-note'
import IconBulb from '~icons/ic/outline-lightbulb'
import type { TextKey } from '../../domain/video_order'
import type { OrderController } from './order_controller'

/** The texts that the form's kind asks for; some kinds have none. */
export function TextSection({ form }: { form: OrderController }) {
  switch (form.kind) {
    case 'tip':
      return (
        <Section title="متن نکته‌ها" icon={IconBulb}>
          <Tips form={form} />
        </Section>
      )
    case 'custom':
      return (
        <Section title="متن ویدیو" icon={IconNote}>
          <Field form={form} name="custom_text" label="متن موردنظر شما" kind="multiline" />
        </Section>
      )
    case 'neighborhood':
      return (
        <Section title="متن ویدیو" icon={IconNote}>
          <Field
            form={form}
            name="neighborhood_text"
            label="متن معرفی محله"
            hint="ویژگی‌ها و نکاتی را که باید در معرفی محله گفته شود بنویسید."
            kind="multiline"
          />
        </Section>
      )
    case 'occasion':
      return (
        <Section title="مناسبت" icon={IconCelebration}>
          <Field form={form} name="occasion" label="مناسبت" hint="مثلاً نوروز" textInputAction="next" />
          <Field form={form} name="occasion_text" label="متن دلخواه (اختیاری)" kind="multiline" />
        </Section>
      )
    default:
      return null
  }
}

function Section({ children, ...heading }: { title: string; icon: ZIcon; children: ReactNode }) {
  return (
    <ZSection variant="boxed" testId="video-section-content" {...heading}>
      <div className="flex flex-col gap-3">{children}</div>
    </ZSection>
  )
}

function Field({ form, name, ...look }: { form: OrderController; name: TextKey } & Omit<ZTextFieldProps, 'value'>) {
  const shown = useStore(form, ({ order, errors }) => ({ value: order.texts[name] ?? '', errorText: errors[name] }))
  return (
    <div data-field={name}>
      <ZTextField {...look} {...shown} onChanged={text => form.setText(name, text)} />
    </div>
  )
}

function Tips({ form }: { form: OrderController }) {
  const { tips, isFaulty } = useStore(form, ({ order, errors }) => ({ tips: order.tips, isFaulty: 'tips' in errors }))
  return tips.map((tip, index) => (
    <div key={index} data-field="tips">
      <ZTextField
        label={`نکته ${toPersianDigits(index + 1)}`}
        value={tip}
        errorText={isFaulty && !tip.trim() ? 'این نکته را بنویسید' : null}
        textInputAction={index < tips.length - 1 ? 'next' : 'done'}
        onChanged={text => form.setTip(index, text)}
      />
    </div>
  ))
}
