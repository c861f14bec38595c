import type { ReactNode } from 'react'
import { supportPhoneText, supportPhoneUri, telemarketingPhones } from '~/core/config/support_contact'
import { ZButton } from '~/design_system/buttons/z_button'
import { ZPressable } from '~/design_system/buttons/z_pressable'
import { ZCard } from '~/design_system/content/z_card'
import { ZShrinkToFit } from '~/design_system/content/z_shrink_to_fit'
import type { ZIcon } from '~/design_system/z_icon'
import { launcher } from '~/platform/device/launcher'
import { useNavigator } from '~/platform/navigation/page'
import IconChat from '~icons/ic/outline-chat-bubble-outline'
import IconBook from '~icons/ic/outline-menu-book'
import IconPhone from '~icons/ic/outline-phone'
import IconPhoneInTalk from '~icons/ic/outline-phone-in-talk'

const BRAND_TEXT = 'text-brand-600'

export function SupportTab() {
  const nav = useNavigator()
  return (
    <div className="flex flex-col gap-3 pt-2">
      <SupportCard
        icon={IconBook}
        title="قدم اول: راهنمای پنل"
        text="بیشترِ پرسش‌ها پاسخِ آماده دارند. پیش از تماس، راهنمای پنل و سوالات متداول را ببینید؛ توضیح هر صفحه و کاری که می‌کند آنجاست."
        testId="support-card-guide"
      >
        <ZButton
          label="مطالعه‌ی راهنمای پنل"
          size="lg"
          icon={IconBook}
          wrap
          testId="support-guide-button"
          onPressed={() => nav.push('/guide')}
        />
      </SupportCard>
      <SupportCard
        icon={IconChat}
        title="ارسال تیکت به پشتیبانی"
        text="مشکلاتی که در پنل دارید را برای ما بفرستید تا در سریع‌ترین زمان به آن رسیدگی کنیم."
        testId="support-card-ticket"
      >
        <ZButton
          label="ثبت تیکت"
          variant="outline"
          size="lg"
          icon={IconChat}
          testId="support-ticket-button"
          onPressed={() => nav.push('/support-tickets')}
        />
      </SupportCard>
      {supportPhoneUri && <ContactCard />}
    </div>
  )
}

function ContactCard() {
  return (
    <SupportCard
      icon={IconPhone}
      title="تماس با پشتیبانی"
      text="اگر جوابتان در راهنما نبود، با شماره‌ی زیر تماس بگیرید. شنبه تا چهارشنبه، ۹ تا ۱۷."
      testId="support-card-contact"
    >
      <ZCard
        onTap={() => launcher.open(supportPhoneUri)}
        padding="p-3"
        color="bg-surface-brand"
        borderColor="border-brand-100 dark:border-brand-900"
        testId="support-phone-main"
        className="flex items-center gap-3"
      >
        <IconPhoneInTalk className={`size-6 ${BRAND_TEXT}`} />
        <div className="min-w-0">
          <p className="font-bold text-title-medium">
            <bdi dir="ltr">{supportPhoneText}</bdi>
          </p>
          <p className="text-body-small">پشتیبانی زولِوان — برای تماس بزنید</p>
        </div>
      </ZCard>
      {telemarketingPhones.length > 0 && <h3 className="mt-2 text-label-large">بازاریابی تلفنی</h3>}
      {telemarketingPhones.map(number => (
        <PhoneLink key={number} number={number} onTap={() => launcher.call(number)} />
      ))}
    </SupportCard>
  )
}

interface SupportCardProps {
  icon: ZIcon
  title: string
  text: string
  testId: string
  /** The card's actions, each at full width. */
  children: ReactNode
}

function SupportCard({ icon: Icon, title, text, testId, children }: SupportCardProps) {
  return (
    <ZCard testId={testId}>
      <div className="flex items-center gap-3">
        <span className={`grid size-10 shrink-0 place-items-center rounded-md bg-surface-brand ${BRAND_TEXT}`}>
          <Icon />
        </span>
        <h2 className="min-w-0 text-title-medium">{title}</h2>
      </div>
      <p className="mt-3 text-body-medium text-muted-foreground">{text}</p>
      <div className="mt-4 grid grid-cols-1 gap-2">{children}</div>
    </ZCard>
  )
}

function PhoneLink({ number, onTap }: { number: string; onTap: () => void }) {
  return (
    <ZPressable
      onTap={onTap}
      semanticLabel={`تماس با ${number}`}
      testId={`support-phone-${number}`}
      className={`flex min-h-12 items-center justify-center gap-1.5 rounded-md border px-2 font-bold text-label-large ${BRAND_TEXT}`}
    >
      <IconPhone className="size-4.5" />
      <ZShrinkToFit>
        <bdi dir="ltr">{number}</bdi>
      </ZShrinkToFit>
    </ZPressable>
  )
}
