import { useState } from 'react'
import IconAdd from '~icons/ic/round-add'
import IconForward from '~icons/ic/round-arrow-forward'
import IconCall from '~icons/ic/round-call'
import IconDelete from '~icons/ic/round-delete-outline'
import IconMore from '~icons/ic/round-more-vert'
import IconTune from '~icons/ic/round-tune'
import { ZButton } from '../buttons/z_button'
import { ZIconButton } from '../buttons/z_icon_button'
import { ZTextButton } from '../buttons/z_text_button'
import { ZSpinner } from '../states/z_spinner'

const ROW = 'flex flex-wrap items-center gap-x-2'

export function Section() {
  const [isLoading, setLoading] = useState(true)
  const toggle = () => setLoading(!isLoading)
  return (
    <>
      <div className={ROW}>
        <ZButton label="ذخیره" onPressed={toggle} />
        <ZButton label="ویرایش" variant="secondary" onPressed={toggle} />
        <ZButton label="انصراف" variant="outline" onPressed={toggle} />
        <ZButton label="بعداً" variant="ghost" onPressed={toggle} />
        <ZButton label="حذف" variant="destructive" icon={IconDelete} onPressed={toggle} />
        <ZButton label="غیرفعال" />
        <ZButton label="در حال ذخیره" loading={isLoading} onPressed={toggle} />
      </div>
      <div className={ROW}>
        <ZButton label="کوچک" size="sm" icon={IconAdd} onPressed={toggle} />
        <ZButton label="متوسط" icon={IconAdd} onPressed={toggle} />
        <ZButton label="بزرگ" size="lg" trailingIcon={IconForward} onPressed={toggle} />
      </div>
      <ZButton label="برچسبی بسیار بلند که در یک سطر از صفحهٔ گوشی جا نمی‌شود" icon={IconAdd} expand onPressed={toggle} />
      <ZButton label="برچسبی بسیار بلند که در یک سطر از صفحهٔ گوشی جا نمی‌شود" wrap expand onPressed={toggle} />
      <div className={ROW}>
        <ZTextButton label="ارسال دوبارهٔ کد" onPressed={toggle} />
        <ZTextButton label="ورود با رمز" muted onPressed={toggle} />
        <ZTextButton label="غیرفعال" />
      </div>
      <div className={ROW}>
        <ZIconButton icon={IconMore} tooltip="بیشتر" onPressed={toggle} />
        <ZIconButton icon={IconDelete} tooltip="حذف" className="text-destructive" onPressed={toggle} />
        <ZIconButton icon={IconAdd} tooltip="افزودن" variant="tonal" onPressed={toggle} />
        <ZIconButton icon={IconCall} tooltip="تماس" variant="accent" onPressed={toggle} />
        <ZIconButton icon={IconCall} tooltip="تماس" variant="filled" loading={isLoading} onPressed={toggle} />
        <ZIconButton icon={IconTune} tooltip="فیلترها" variant="outlined" square onPressed={toggle} />
        <ZIconButton icon={IconTune} tooltip="غیرفعال" variant="outlined" square />
        <ZSpinner />
        <ZSpinner size={36} semanticLabel="در حال دریافت" />
      </div>
    </>
  )
}
