import { useLayoutEffect, useRef } from 'react'
import { actionableMessage } from '~/core/network/api_error'
import { entitlementsProvider } from '~/core/plan/entitlements'
import { toPersianDigits } from '~/core/utils/number'
import { ZButton } from '~/design_system/buttons/z_button'
import { hideKeyboardOnDrag } from '~/design_system/fields/hide_keyboard'
import { useLeaveGuard } from '~/design_system/overlays/use_leave_guard'
import { scrollIntoSight } from '~/design_system/page/scroll_into_sight'
import { ZFormBottomBar } from '~/design_system/page/z_form_page_scaffold'
import { showZPage, ZModalPageScaffold } from '~/design_system/page/z_modal_page'
import { ZNotice } from '~/design_system/states/z_notice'
import { ZRetryLine } from '~/design_system/states/z_retry_notice'
import { focusRefusedField } from '~/platform/navigation/keyboard'
import type { Navigator } from '~/platform/navigation/navigator'
import { useContainer, useProvider } from '~/platform/providers/react'
import { useController, useStore } from '~/platform/state/store'
import IconMegaphone from '~icons/ic/outline-campaign'
import { subscribersProvider } from '../../data/leads_lists'
import { saveLock } from '../../domain/leads_access'
import { LockNotice } from '../parts/leads_ui'
import { ListingSection, MediaSection, PlatformsSection, PreviewSection, StatusSection } from './form_sections'
import { type FormSubject, MessageFormController } from './message_form_controller'
import { TextSection } from './text_section'

export function showLeadsMessageForm(nav: Navigator, subject: FormSubject) {
  return showZPage(nav, close => <LeadsMessageForm subject={subject} onSaved={close} />)
}

interface LeadsMessageFormProps {
  subject: FormSubject
  onSaved: () => void
}

function LeadsMessageForm({ subject, onSaved }: LeadsMessageFormProps) {
  const { isBroadcast, rule } = subject
  const form = useController(container => new MessageFormController(container, subject))
  const { isConfirming, isSaving } = useStore(form)
  const hasCounts = useProvider(subscribersProvider, state => state.value !== undefined)
  const scrollRef = useRef<HTMLDivElement>(null)
  const leave = useLeaveGuard({ isDirty: form.isDirty, isSaving, onDiscard: form.typed.forget })

  useLayoutEffect(() => {
    if (isConfirming) scrollRef.current?.scrollTo({ top: 0 })
  }, [isConfirming])

  async function submit() {
    if (await form.save()) return onSaved()
    focusRefusedField(scrollRef.current)
    // The field with the error may be out of sight.
    requestAnimationFrame(() =>
      scrollIntoSight(scrollRef.current?.querySelector('[aria-invalid=true], [data-invalid=true]'), { alignment: 0.5 }),
    )
  }

  return (
    <ZModalPageScaffold
      title={isBroadcast ? 'ارسال پیام' : rule ? 'ویرایش قانون' : 'قانون جدید'}
      subtitle={isBroadcast ? 'برای مشترک‌های ربات تلگرام و بله' : null}
      onClose={isSaving ? null : leave}
      scrollRef={scrollRef}
      bottomBar={<SubmitBar form={form} hasCounts={hasCounts} onSubmit={submit} />}
    >
      <div onTouchMove={hideKeyboardOnDrag} className="flex flex-col gap-5 px-4 pt-2 pb-5">
        {isConfirming && (
          <ZNotice
            tone="warning"
            role="status"
            icon={IconMegaphone}
            text={`ارسال به ${toPersianDigits(form.recipients)} نفر\nاین پیام برای مشترک‌های ربات ارسال می‌شود و قابل برگشت نیست.`}
          />
        )}
        <TextSection form={form} />
        <ListingSection form={form} />
        <PlatformsSection form={form} />
        {isBroadcast ? <MediaSection form={form} /> : <StatusSection form={form} />}
        <PreviewSection form={form} />
      </div>
    </ZModalPageScaffold>
  )
}

interface SubmitBarProps {
  form: MessageFormController
  hasCounts: boolean
  onSubmit: () => void
}

const HINT = 'text-center text-body-small'

function SubmitBar({ form, hasCounts, onSubmit }: SubmitBarProps) {
  const { isBroadcast } = form.subject
  const { saveError, platforms, isConfirming, isSaving } = form.state
  const container = useContainer()
  const plan = useProvider(entitlementsProvider)
  const lock = saveLock(plan, isBroadcast ? 'broadcast' : 'rules')
  const reachesNobody = isBroadcast && form.recipients === 0
  const sendLabel = isConfirming ? 'بله، ارسال کن' : 'بررسی و ارسال پیام'
  return (
    <ZFormBottomBar>
      {lock !== null && plan.error !== undefined ? (
        <ZRetryLine tone="warning" text={lock} onRetry={() => container.invalidate(entitlementsProvider)} />
      ) : (
        <LockNotice text={lock} />
      )}
      {saveError !== undefined && <ZNotice tone="danger" text={actionableMessage(saveError)} />}
      {isBroadcast && !hasCounts && lock === null && <p className={HINT}>در حال دریافت تعداد مشترک‌ها…</p>}
      {reachesNobody && hasCounts && platforms.length > 0 && (
        <p className={HINT}>در پیام‌رسان‌های انتخاب‌شده مشترکی ندارید؛ پیام‌رسان دیگری هم انتخاب کنید.</p>
      )}
      <ZButton
        label={isBroadcast ? sendLabel : 'ذخیرهٔ قانون'}
        loading={isSaving}
        onPressed={lock === null && !reachesNobody ? onSubmit : null}
        testId="form-submit"
      />
      {isConfirming && <ZButton label="ویرایش پیام" variant="ghost" onPressed={isSaving ? null : form.backToEditing} />}
    </ZFormBottomBar>
  )
}
