import { useState } from 'react'
import IconInbox from '~icons/ic/round-inbox'
import { ZButton } from '../buttons/z_button'
import { ZBanner } from '../states/z_banner'
import { ZEmptyState } from '../states/z_empty_state'
import { ZErrorState } from '../states/z_error_state'
import { ZProgressBar } from '../states/z_progress_bar'

export function Section() {
  const [step, setStep] = useState(1)
  const advance = () => setStep((step + 1) % 5)
  return (
    <>
      <ZProgressBar value={step / 4} height={6} />
      <ZProgressBar />
      <ZBanner message="ذخیره انجام نشد." onClose={advance} />
      <ZBanner tone="warning" message="اشتراک شما سه روز دیگر به پایان می‌رسد. برای ادامهٔ کار آن را تمدید کنید." />
      <ZEmptyState
        icon={IconInbox}
        title="هنوز فایلی ندارید"
        message="اولین فایل خود را ثبت کنید تا اینجا نمایش داده شود."
        action={<ZButton label="افزودن فایل" onPressed={advance} />}
      />
      <ZErrorState error="سرور پاسخ نداد." onRetry={advance} />
    </>
  )
}
