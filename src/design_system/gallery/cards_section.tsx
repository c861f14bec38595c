import { useState } from 'react'
import IconCall from '~icons/ic/round-call'
import IconCheck from '~icons/ic/round-check'
import IconHome from '~icons/ic/round-home'
import IconLock from '~icons/ic/round-lock'
import IconBell from '~icons/ic/round-notifications-none'
import { ZIconButton } from '../buttons/z_icon_button'
import { ZSwitch } from '../choices/z_switch'
import { ZAvatar } from '../content/z_avatar'
import { ZBadge } from '../content/z_badge'
import { ZCard } from '../content/z_card'
import { ZListTile } from '../content/z_list_tile'
import { zEntrance } from '../motion/z_entrance'
import { ZSkeleton } from '../states/z_skeleton'

export function Section() {
  const [isLoading, setLoading] = useState(false)
  const toggle = () => setLoading(!isLoading)
  return (
    <>
      <ZListTile
        title="در حال دریافت"
        trailing={<ZSwitch semanticLabel="در حال دریافت" value={isLoading} onChanged={setLoading} />}
      />
      <ZSkeleton enabled={isLoading} className="flex flex-col gap-3">
        <div className="flex flex-wrap gap-2">
          <ZBadge label="بایگانی" />
          <ZBadge label="ویژه" tone="brand" />
          <ZBadge label="فعال" tone="success" icon={IconCheck} />
          <ZBadge label="در انتظار" tone="warning" />
          <ZBadge label="ناموفق" tone="danger" />
        </div>
        <ZCard onTap={toggle} onLongPress={toggle} {...zEntrance(0, 'flex items-center gap-3')}>
          <ZAvatar name="مریم حسینی" size={44} />
          <div className="min-w-0 flex-1">
            <p className="text-title-small">مریم حسینی</p>
            <p className="truncate text-body-small">متقاضی آپارتمان دوخوابه در پونک، با پارکینگ و آسانسور</p>
          </div>
          <ZIconButton icon={IconCall} tooltip="تماس" variant="accent" onPressed={toggle} />
        </ZCard>
        <ZCard padding="p-0" borderColor="border-primary" {...zEntrance(1)}>
          <div className="grid h-20 place-items-center bg-muted text-muted-foreground">
            <IconHome className="size-8" />
          </div>
          <p className="p-3">آپارتمان ۱۲۰ متری نوساز، سه خواب، نورگیر جنوبی و نزدیک به ایستگاه مترو</p>
        </ZCard>
        <ZCard padding="p-0" {...zEntrance(2, 'divide-y')}>
          <ZListTile title="فایل‌های من" subtitle="همهٔ آنچه ثبت کرده‌اید" icon={IconHome} onTap={toggle} />
          <ZListTile title="پیام‌ها" icon={IconBell} trailing={<ZBadge label="۳" tone="danger" />} onTap={toggle} />
          <ZListTile title="غیرفعال" icon={IconLock} enabled={false} onTap={toggle} />
        </ZCard>
      </ZSkeleton>
    </>
  )
}
