import { useId, useRef } from 'react'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { FieldMessage } from '~/design_system/fields/field_message'
import { hideKeyboardOnDrag } from '~/design_system/fields/hide_keyboard'
import { useServerError } from '~/design_system/fields/use_server_error'
import { ZForm, type ZFormHandle } from '~/design_system/fields/z_form'
import { ZPickerField } from '~/design_system/fields/z_picker_field'
import { ZTextField } from '~/design_system/fields/z_text_field'
import { useLeaveGuard } from '~/design_system/overlays/use_leave_guard'
import { showZOptionSheet } from '~/design_system/overlays/z_option_sheet'
import { ZFormBottomBar } from '~/design_system/page/z_form_page_scaffold'
import { ZModalPageScaffold } from '~/design_system/page/z_modal_page'
import { ZNotice } from '~/design_system/states/z_notice'
import { useNavigator } from '~/platform/navigation/page'
import { useController, useStore } from '~/platform/state/store'
import IconTag from '~icons/ic/outline-sell'
import IconExpand from '~icons/ic/round-expand-more'
import IconSend from '~icons/ic/round-send'
import {
  isWritten,
  MAX_DESCRIPTION_LENGTH,
  MAX_TITLE_LENGTH,
  validateTicketDescription,
  validateTicketTitle,
} from '../domain/support_ticket_form'
import { sectionLabel, TICKET_SECTIONS } from '../domain/ticket_sections'
import { blockReason, TicketFormController } from './ticket_form_controller'
import { TicketImageField } from './ticket_image_field'

const DISCARD_QUESTION = {
  body: 'اگر خارج شوید، متن این تیکت ارسال نمی‌شود و از بین می‌رود.',
  confirmLabel: 'خروج بدون ارسال',
  cancelLabel: 'ادامهٔ نوشتن',
}

export function TicketForm({ onClose }: { onClose: () => void }) {
  const controller = useController(container => new TicketFormController(container))
  const state = useStore(controller)
  const form = useRef<ZFormHandle>(null)
  const isSaving = state.activity === 'saving'
  const reason = blockReason(state, useServerError(controller.errors, 'image'))
  const leave = useLeaveGuard({
    isDirty: isWritten(state.ticket),
    isSaving,
    question: DISCARD_QUESTION,
    onLeave: onClose,
    onDiscard: controller.typed.forget,
  })

  async function submit() {
    if (await controller.submit(() => form.current?.validate() ?? false)) onClose()
  }

  const bottomBar = (
    <ZFormBottomBar>
      {state.notice && <ZNotice tone="danger" text={state.notice} testId="ticket-notice" />}
      {reason && (
        <p data-testid="ticket-reason" className="text-center text-body-small">
          {reason}
        </p>
      )}
      <ZButton
        label={isSaving ? 'در حال ارسال…' : 'ارسال تیکت'}
        icon={IconSend}
        size="lg"
        expand
        loading={isSaving}
        onPressed={reason ? null : submit}
        testId="ticket-submit"
      />
    </ZFormBottomBar>
  )
  return (
    <ZModalPageScaffold title="ثبت تیکت جدید" onClose={isSaving ? null : leave} bottomBar={bottomBar}>
      <div onTouchMove={hideKeyboardOnDrag}>
        <ZForm ref={form} className="flex flex-col gap-4 px-4 pt-2 pb-5">
          <p data-testid="ticket-form-desc" className="text-muted-foreground">
            مشکل یا پیشنهادتان را بنویسید.
          </p>
          <TextFields controller={controller} />
          <SectionField controller={controller} />
          <TicketImageField controller={controller} />
        </ZForm>
      </div>
    </ZModalPageScaffold>
  )
}

function TextFields({ controller }: { controller: TicketFormController }) {
  const { ticket, activity } = useStore(controller)
  const shared = { serverErrors: controller.errors, enabled: activity !== 'saving' }
  return (
    <>
      <ZTextField
        {...shared}
        label="عنوان"
        hint="مثلاً: خطا در ساخت پست"
        value={ticket.title}
        onChanged={title => controller.edit({ title })}
        validator={validateTicketTitle}
        fieldName="title"
        maxLength={MAX_TITLE_LENGTH}
        textInputAction="next"
        testId="ticket-title"
      />
      <ZTextField
        {...shared}
        kind="multiline"
        label="متن"
        hint="جزئیات مشکل و مراحلی که انجام دادید را توضیح دهید…"
        value={ticket.description}
        onChanged={description => controller.edit({ description })}
        validator={validateTicketDescription}
        fieldName="description"
        maxLength={MAX_DESCRIPTION_LENGTH}
        labelTrailing={
          <span data-testid="ticket-counter" className="text-body-small">
            {`${toPersianDigits(ticket.description.length)} / ۵٬۰۰۰`}
          </span>
        }
        testId="ticket-description"
      />
    </>
  )
}

function SectionField({ controller }: { controller: TicketFormController }) {
  const nav = useNavigator()
  const { ticket, activity } = useStore(controller)

  async function pickSection() {
    const options = [...TICKET_SECTIONS].map(([value, label]) => ({ value, label }))
    const section = await showZOptionSheet(nav, { title: 'بخش مربوطه', options, selected: ticket.section })
    if (section !== undefined) controller.edit({ section })
  }

  return (
    <div>
      <ZPickerField
        label="بخش مربوطه"
        value={sectionLabel(ticket.section)}
        leading={IconTag}
        trailing={IconExpand}
        onTap={activity === 'saving' ? null : pickSection}
        testId="ticket-section"
      />
      <FieldMessage id={useId()} error={useServerError(controller.errors, 'section')} />
    </div>
  )
}
