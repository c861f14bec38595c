import { ZButton } from '~/design_system/buttons/z_button'
import { showZSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import IconNotificationsActive from '~icons/ic/round-notifications-active'

/** Says what notifications are good for, before the system asks. True when the agent wants them. */
export async function showPushPrePrompt(nav: Navigator): Promise<boolean> {
  const answer = await showZSheet<boolean>(
    nav,
    close => (
      <div className="grid grid-cols-1 gap-2 px-5 pt-2 pb-4">
        <ZButton label="روشن کن" icon={IconNotificationsActive} onPressed={() => close(true)} />
        <ZButton label="فعلاً نه" variant="ghost" onPressed={() => close(false)} />
      </div>
    ),
    {
      title: 'اعلان‌ها را روشن کنید',
      subtitle:
        'پیام تازهٔ مشتری، فایل جدید محله‌هایتان و پاسخ پشتیبانی را همان لحظه ببینید. هر وقت خواستید از تنظیمات گوشی خاموشش کنید.',
    },
  )
  return answer === true
}
