import { useState } from 'react'
import IconDark from '~icons/ic/round-dark-mode'
import IconLight from '~icons/ic/round-light-mode'
import IconPhone from '~icons/ic/round-phone-android'
import IconPlace from '~icons/ic/round-place'
import { ZCheckbox } from '../choices/z_checkbox'
import { ZChip } from '../choices/z_chip'
import { ZRemovableChip } from '../choices/z_removable_chip'
import { ZSegmented } from '../choices/z_segmented'
import { ZSwitch } from '../choices/z_switch'
import { type ZTabItem, ZTabStrip } from '../choices/z_tab_strip'
import { ZCollapse } from '../motion/z_collapse'

const ROW = 'flex flex-wrap items-center gap-x-2'
const MODES = [
  { value: 'light', label: 'روشن', icon: IconLight },
  { value: 'dark', label: 'تیره', icon: IconDark },
  { value: 'system', label: 'خودکار', icon: IconPhone },
]
const TABS: ZTabItem[] = [
  { id: 'all', label: 'همه', badge: '۱۲' },
  { id: 'new', label: 'تازه', badge: '۳' },
  { id: 'late', label: 'دیرکرد', badge: '۱', badgeTone: 'danger' },
  { id: 'visit', label: 'بازدید' },
  { id: 'deal', label: 'در حال مذاکره' },
  { id: 'done', label: 'قرارداد' },
  { id: 'archive', label: 'بایگانی' },
]

export function Section() {
  const [isOn, setOn] = useState(true)
  const [mode, setMode] = useState('dark')
  const [tab, setTab] = useState('all')
  return (
    <>
      <div className={ROW}>
        <ZChip label="فروش" selected={isOn} onSelected={setOn} />
        <ZChip label="اجاره" selected={!isOn} onSelected={() => setOn(!isOn)} />
        <ZChip label="محله" icon={IconPlace} selected={!isOn} onSelected={() => setOn(!isOn)} />
        <ZChip label="غیرفعال" selected={false} onSelected={null} />
        {isOn && <ZRemovableChip label="پونک" semanticLabel="حذف پونک" onRemove={() => setOn(false)} />}
      </div>
      <div className={ROW}>
        <ZSwitch semanticLabel="روشن" value={isOn} onChanged={setOn} />
        <ZSwitch semanticLabel="خاموش" value={!isOn} onChanged={() => setOn(!isOn)} />
        <ZSwitch semanticLabel="غیرفعال" value />
      </div>
      <div className={ROW}>
        <ZCheckbox value={isOn} onChanged={setOn}>
          نمایش توضیح
        </ZCheckbox>
        <ZCheckbox semanticLabel="برخی" value="mixed" onChanged={setOn} />
        <ZCheckbox semanticLabel="هیچ" value={!isOn} onChanged={() => setOn(!isOn)} />
        <ZCheckbox semanticLabel="غیرفعال" value />
      </div>
      <div>
        <ZCollapse open={isOn} className="pb-3 text-body-small">
          این توضیح با انتخاب بالا باز و بسته می‌شود.
        </ZCollapse>
        <ZSegmented options={MODES} value={mode} onChanged={setMode} />
      </div>
      <ZSegmented options={MODES.slice(0, 2)} value={null} onChanged={null} />
      <ZTabStrip items={TABS} selected={tab} onChanged={setTab} className="-mx-4" />
      <ZTabStrip items={TABS.slice(0, 3)} selected={tab} onChanged={setTab} expand height={ZTabStrip.extentOf()} />
      <ZTabStrip items={TABS.slice(0, 3)} selected={tab} onChanged={setTab} spread />
    </>
  )
}
