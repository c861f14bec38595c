import { useState } from 'react'
import IconPhoto from '~icons/ic/outline-image'
import { ZCheckRow } from '../choices/z_check_row'
import { ZRadioRow } from '../choices/z_radio_row'
import { ZSwitchRow } from '../choices/z_switch'
import { ZBadge } from '../content/z_badge'
import { ZSection } from '../content/z_section'
import { ZShrinkToFit } from '../content/z_shrink_to_fit'
import { ZStepHeader } from '../content/z_step_header'
import { ZStepper } from '../states/z_stepper'

export function Section() {
  const [isOn, setOn] = useState(true)
  const first = { selected: isOn, onTap: () => setOn(true) }
  const second = { selected: !isOn, onTap: () => setOn(false) }
  return (
    <>
      <ZSection title="پیوست‌ها" subtitle="همراه پیام فرستاده می‌شوند." trailing={<ZBadge label="۲ مورد" />}>
        <ZCheckRow title="مخاطب رضایت داده است" value={isOn} onChanged={setOn} />
        <ZCheckRow
          title="عکس نما"
          subtitle="/media/uploads/01J9ZK3V7Q8R2M4N6P0S5T1W3X.jpg"
          isSubtitleLtr
          leading={<IconPhoto className="text-muted-foreground" />}
          value={!isOn}
          onChanged={() => setOn(!isOn)}
        />
        <ZCheckRow title="غیرفعال" value />
        <ZSwitchRow title="سایه" subtitle="متن روی عکس خواناتر می‌شود." value={isOn} onChanged={setOn} />
        <ZSwitchRow title="دورخط" value={!isOn} onChanged={() => setOn(!isOn)} />
      </ZSection>
      <ZSection title="ترتیب" icon={IconPhoto} variant="boxed">
        <ZRadioRow label="تازه‌ترین" {...first} />
        <ZRadioRow label="قدیمی‌ترین" {...second} />
      </ZSection>
      <ZSection title="صدای ویدیو" variant="plain">
        <ZRadioRow variant="tile" label="صدای خودم" subtitle="از ویدیوی معرفی شما" {...first} />
        <ZRadioRow variant="tile" label="گوینده" {...second} />
      </ZSection>
      <ZStepHeader step={1} title="عکس‌های مرجع" trailing={<ZBadge label="۲ از ۴" />} />
      <ZStepHeader step={3} size="lg" title="ثبت رسید واریز" subtitle="پس از انتقال وجه، رسید را ثبت کنید." />
      <ZStepper steps={['ثبت', 'صف', 'ساخت', 'آماده']} current={isOn ? 2 : 0} />
      <ZShrinkToFit className="w-40 text-title-large">این نوشته کوچک می‌شود تا جا شود</ZShrinkToFit>
    </>
  )
}
