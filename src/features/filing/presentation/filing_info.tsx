import { showZSheet } from '~/design_system/overlays/z_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import IconInfo from '~icons/ic/outline-info'
import IconShield from '~icons/ic/outline-verified-user'
import IconApartment from '~icons/ic/round-apartment'
import IconClock from '~icons/ic/round-schedule'

export const INFO_TITLE = 'دربارهٔ فایلینگ'
const CAVEAT = 'عنوان «شخصی» تأیید مالکیت نیست؛ موجود بودن و صحت اطلاعات را از آگهی اصلی بررسی کنید.'

export function OwnershipCaveat() {
  return (
    <p className="flex min-w-0 flex-1 gap-2 text-body-small">
      <IconInfo className="h-lh w-4" />
      {CAVEAT}
    </p>
  )
}

export function showFilingInfoSheet(nav: Navigator, guaranteeAllowed: boolean) {
  const guarantee = guaranteeAllowed
    ? 'فایل‌های دارای نشان «تضمین زولِوان» را زولِوان به‌عنوان آگهی شخصی تضمین کرده است. در بقیه، '
    : 'در این فایل‌ها '
  const items = [
    [
      IconApartment,
      'فایل‌های شخصی فروش، رهن و اجاره، پس از دریافت جزئیات و بررسی، در محله‌های انتخابی شما نمایش داده می‌شوند.',
    ],
    [
      IconClock,
      'آگهی‌ها فقط تا یک هفته پس از آخرین مشاهده در منبع، در پنل شما نمایش داده می‌شوند. با مشاهدهٔ مجدد در منبع، این مهلت تمدید می‌شود.',
    ],
    [IconShield, guarantee + CAVEAT],
  ] as const
  const list = (
    <ul className="flex flex-col gap-4 px-5 pb-6">
      {items.map(([Icon, text]) => (
        <li key={text} className="flex gap-3">
          <Icon className="h-lh text-primary" />
          {text}
        </li>
      ))}
    </ul>
  )
  return showZSheet(nav, () => list, { title: INFO_TITLE })
}
