// What the page shows in place of the editor.
import type { ReactNode } from 'react'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZCard } from '~/design_system/content/z_card'
import { ZEmptyState } from '~/design_system/states/z_empty_state'
import { ZErrorState } from '~/design_system/states/z_error_state'
import { ZSkeleton } from '~/design_system/states/z_skeleton'
import IconCloudUpload from '~icons/ic/round-cloud-upload'
import IconHistory from '~icons/ic/round-history'
import IconPlay from '~icons/ic/round-play-arrow'
import IconSwitchAccount from '~icons/ic/round-switch-account'
import { docDuration } from '../../model/editor_doc'
import { faSeconds } from '../../model/number_texts'
import { mediaText } from '../export/review_facts'
import type { EditorSession } from '../session/editor_session'
import type { Phase } from '../session/session_state'
import { TopBar } from './top_bar'

export function EditorSkeleton({ label }: { label: string }) {
  return (
    <div className="flex h-full flex-col pb-safe-3">
      <TopBar />
      <ZSkeleton className="flex min-h-0 flex-1 flex-col gap-4 px-4">
        <div className="flex-11 rounded-lg bg-muted" />
        <div className="flex flex-7 flex-col gap-2">
          <div className="h-16 rounded-xs bg-muted" />
          <div className="h-10 rounded-xs bg-muted" />
          <div className="h-10 rounded-xs bg-muted" />
        </div>
        <div className="flex gap-2">
          {[1, 2, 3, 4, 5].map(key => (
            <div key={key} className="h-14 flex-1 rounded-md bg-muted" />
          ))}
        </div>
      </ZSkeleton>
      <p
        role="status"
        aria-label="در حال آماده‌سازی ویرایشگر"
        className="pt-3 text-center text-body-small text-muted-foreground"
      >
        {label || 'آماده‌سازی رسانه‌ها'}
      </p>
    </div>
  )
}

type Offer = Extract<Phase, { name: 'offer' }>

export function OfferView({ session, draft: { doc, missing }, built }: Offer & { session: EditorSession }) {
  return (
    <Centred>
      <ZCard padding="p-5" className="m-5 flex flex-col items-center gap-2 text-center">
        <IconHistory className="size-10 text-accent-foreground" />
        <h2 className="text-title-large">پروژهٔ نیمه‌کاره پیدا شد</h2>
        <p className="text-body-medium text-muted-foreground">
          {`${mediaText(doc)} · ${faSeconds(docDuration(doc))} ثانیه — ذخیره‌شده روی همین گوشی`}
        </p>
        {missing.length > 0 && (
          <p className="text-body-medium text-destructive">
            بعضی فایل‌های این پروژه دیگر روی گوشی نیست؛ باز کردنش پروژهٔ تازه شروع می‌کند.
          </p>
        )}
        {built && (
          <>
            <p className="text-body-medium">
              ویدیوی این پروژه ساخته شده است. آن را بارگذاری کنید یا پروژه را اصلاح کنید.
            </p>
            <ZButton
              label="بارگذاری ویدیوی ساخته‌شده"
              icon={IconCloudUpload}
              expand
              wrap
              className="mt-2"
              onPressed={session.upload}
            />
          </>
        )}
        <ZButton
          label="ادامهٔ همان پروژه"
          icon={IconPlay}
          variant={built ? 'secondary' : 'primary'}
          expand
          wrap
          className="mt-2"
          onPressed={session.restore}
        />
        <ZButton
          label={session.page.media.length === 0 ? 'شروع پروژهٔ تازه' : 'شروع تازه با رسانه‌های پست'}
          variant="outline"
          expand
          wrap
          onPressed={session.start}
        />
        <p className="text-body-small text-muted-foreground">شروع تازه، پروژهٔ ذخیره‌شده را پاک می‌کند.</p>
      </ZCard>
    </Centred>
  )
}

export function FailedView({ message, onRetry }: { message: string; onRetry: () => void }) {
  return (
    <Centred>
      <ZErrorState title="آماده‌سازی رسانه‌ها انجام نشد" error={message} onRetry={onRetry} />
    </Centred>
  )
}

export function OwnerChangedView({ onClose }: { onClose: () => void }) {
  return (
    <ZEmptyState
      className="scroller h-full"
      icon={IconSwitchAccount}
      title="حساب تغییر کرده است"
      message="ویرایشگر را ببندید و دوباره باز کنید؛ این پروژه برای حساب قبلی می‌ماند."
      action={<ZButton label="بستن ویرایشگر" onPressed={onClose} />}
    />
  )
}

function Centred({ children }: { children: ReactNode }) {
  return (
    <div className="flex h-full flex-col">
      <TopBar />
      <div className="scroller flex flex-1 flex-col justify-center-safe pb-safe-0 *:shrink-0">{children}</div>
    </div>
  )
}
