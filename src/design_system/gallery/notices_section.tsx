import { ZButton } from '../buttons/z_button'
import { ZTextButton } from '../buttons/z_text_button'
import { ZToast } from '../overlays/z_toast'
import { ZNotice } from '../states/z_notice'
import { SAMPLE_TEXT } from './samples'

const tell = () => ZToast.info(SAMPLE_TEXT)

export function Section() {
  return (
    <>
      <ZNotice text={SAMPLE_TEXT} />
      <ZNotice tone="success" text="فایل آماده ثبت است." />
      <ZNotice
        tone="warning"
        title="اعتبار کافی نیست"
        text={SAMPLE_TEXT}
        isOutlined
        action={<ZButton label="خرید اعتبار" variant="outline" size="sm" onPressed={tell} />}
      />
      <ZNotice
        tone="danger"
        text="ذخیره انجام نشد."
        actionSide="end"
        action={<ZTextButton label="تلاش دوباره" onPressed={tell} />}
      />
    </>
  )
}
