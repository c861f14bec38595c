import { useState } from 'react'
import IconSort from '~icons/ic/round-swap-vert'
import { ZFilterButton, ZToolbarButton } from '../buttons/z_filter_button'
import { ZSearchField } from '../fields/z_search_field'

export function Section() {
  const [search, setSearch] = useState('نوساز')
  const [count, setCount] = useState(2)
  const advance = () => setCount((count + 1) % 3)
  return (
    <>
      <div className="flex items-center gap-2">
        <ZSearchField value={search} onChanged={setSearch} hint="جست‌وجوی فایل" className="min-w-0 flex-1" />
        <ZFilterButton count={count} tooltip="فیلتر" onPressed={advance} />
      </div>
      <div className="flex gap-2">
        <ZToolbarButton label="فیلتر" count={count} onPressed={advance} />
        <ZToolbarButton label="جدیدترین" icon={IconSort} onPressed={advance} />
        <ZToolbarButton label="جدیدترین" icon={IconSort} isCompact onPressed={null} />
      </div>
    </>
  )
}
