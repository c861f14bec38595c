import type { FeatureKey } from '~/core/plan/entitlements'
import { TAB_ROOTS } from '~/core/routing/open_route'
import { matchesSearch } from '~/core/utils/search'
import type { ZIcon } from '~/design_system/z_icon'
import IconApartment from '~icons/ic/outline-apartment'
import IconAutoAwesome from '~icons/ic/outline-auto-awesome'
import IconCalendarMonth from '~icons/ic/outline-calendar-month'
import IconCampaign from '~icons/ic/outline-campaign'
import IconContactPage from '~icons/ic/outline-contact-page'
import IconCreditCard from '~icons/ic/outline-credit-card'
import IconGroups from '~icons/ic/outline-groups'
import IconHomeWork from '~icons/ic/outline-home-work'
import IconLanguage from '~icons/ic/outline-language'
import IconLock from '~icons/ic/outline-lock'
import IconMenuBook from '~icons/ic/outline-menu-book'
import IconMovieCreation from '~icons/ic/outline-movie-creation'
import IconPalette from '~icons/ic/outline-palette'
import IconPhotoLibrary from '~icons/ic/outline-photo-library'
import IconPortrait from '~icons/ic/outline-portrait'
import IconShare from '~icons/ic/outline-share'
import IconSupportAgent from '~icons/ic/outline-support-agent'
import IconTrackChanges from '~icons/ic/outline-track-changes'
import IconVideoLibrary from '~icons/ic/outline-video-library'
import IconViewInAr from '~icons/ic/outline-view-in-ar'
import IconNotificationsNone from '~icons/ic/round-notifications-none'
import IconStarOutline from '~icons/ic/round-star-outline'

export interface PanelNavItem {
  readonly label: string
  readonly route: string
  readonly description: string
  readonly icon: ZIcon
  readonly feature?: FeatureKey
  readonly requiresActivePlan?: boolean
  readonly badge?: string
  readonly disabled?: boolean
}

export interface PanelNavGroup {
  readonly label: string
  readonly items: readonly PanelNavItem[]
}

// biome-ignore format: one row a page
const CATALOGUE: readonly PanelNavGroup[] = [
  {
    label: 'محتوا',
    items: [
      { label: 'تقویم محتوا', route: '/content-calendar', description: 'برنامه‌ی دو هفته‌ی آینده، بازبینی و تأیید پست‌ها', icon: IconCalendarMonth, feature: 'socialPublish' },
      { label: 'کتابخانه ویدیو', route: '/video-library', description: 'ویدیوهای آماده‌ی معرفی محله، نکته و مناسبت', icon: IconVideoLibrary, feature: 'socialPublish' },
      { label: 'پست‌ساز', route: '/post-studio', description: 'مدیریت، ساخت و زمان‌بندی پست‌ها', icon: IconPhotoLibrary, feature: 'socialPublish' },
      { label: 'ابزارهای هوش مصنوعی', route: '/ai-tools', description: 'آشنایی با ابزارها و مسیر استفاده از هرکدام', icon: IconAutoAwesome, feature: 'socialPublish' },
      { label: 'پرتره هوش مصنوعی', route: '/ai-portrait', description: 'ساخت و مدیریت پرتره‌های حرفه‌ای شما', icon: IconPortrait, feature: 'socialPublish' },
    ],
  },
  {
    label: 'املاک',
    items: [
      { label: 'فایلینگ', route: '/filing', description: 'فایل‌های فروش تأییدشده در شهر و منطقهٔ شما', icon: IconApartment, feature: 'filingAccess' },
      { label: 'فایل‌ها و آگهی‌ها', route: '/listings', description: 'ثبت فایل، چرخه‌ی وضعیت و محتوای خودکار هر مرحله', icon: IconHomeWork, requiresActivePlan: true },
      { label: 'استودیو آگهی', route: '/listing-studio', description: 'ویدیوی آگهی، دکور مجازی و بهبود عکس', icon: IconMovieCreation, feature: 'tour3d' },
      { label: 'تور مجازی ملک', route: '/listing-tour-3d', description: 'عکس‌ها و پانوراماهای واقعی خانه، قدم‌به‌قدم با یک لینک', icon: IconViewInAr, feature: 'virtualTour' },
    ],
  },
  {
    label: 'بازاریابی',
    items: [
      { label: 'شبکه‌های اجتماعی', route: '/social-accounts', description: 'اتصال حساب‌ها، زمان‌بندی و وضعیت انتشار', icon: IconShare, feature: 'socialPublish' },
      { label: 'تبلیغات', route: '/ads', description: 'کمپین‌های جذب سرنخ و گزارش عملکردشان', icon: IconCampaign, feature: 'managedAds', badge: '(به‌زودی)', disabled: true },
      { label: 'سرنخ‌ها', route: '/leads', description: 'قیف شش‌مرحله‌ای و مسیرساز پیگیری', icon: IconTrackChanges, feature: 'leadsAccess' },
      { label: 'مخاطبان', route: '/contacts', description: 'ایمپورت، پاک‌سازی و گروه‌بندی مخاطبان', icon: IconGroups, feature: 'crm' },
    ],
  },
  {
    label: 'حضور آنلاین',
    items: [
      { label: 'پروفایل شخصی در وب‌سایت', route: '/website', description: 'نشانی عمومی و وضعیت نمایش پروفایل کاربری', icon: IconLanguage, feature: 'publicProfile' },
      { label: 'کارت ویزیت آنلاین', route: '/business-card', description: 'صفحه‌ی تماس تک‌لینک با کیوآر', icon: IconContactPage, feature: 'businessCard' },
      { label: 'نظرات مشتریان', route: '/reviews', description: 'جمع‌آوری نظر و تبدیلش به ویدیو', icon: IconStarOutline, feature: 'publicProfile' },
    ],
  },
  {
    label: 'حساب',
    items: [
      { label: 'تنظیمات برند', route: '/brand', description: 'لوگو، رنگ، امضا و لحن نوشتاری', icon: IconPalette, feature: 'brandTemplate' },
      { label: 'امنیت حساب', route: '/account/security', description: 'تغییر رمز عبور و مدیریت نشست‌های فعال', icon: IconLock },
      { label: 'صورت‌حساب و اعتبار', route: '/billing', description: 'پلن، اعتبار هوش مصنوعی و تاریخچه‌ی پرداخت', icon: IconCreditCard },
      { label: 'اعلان‌ها و پشتیبانی', route: '/notifications', description: 'اعلان‌های سیستم و شماره‌ی تماس پشتیبانی', icon: IconNotificationsNone, feature: 'inboxAccess' },
      { label: 'تیکت به پشتیبانی', route: '/support-tickets', description: 'گزارش مشکل در پنل و پیگیری پاسخ پشتیبانی', icon: IconSupportAgent },
      { label: 'راهنمای پنل و سوالات متداول', route: '/guide', description: 'توضیح هر بخش پنل، گام‌های شروع و پاسخ پرسش‌های پرتکرار', icon: IconMenuBook },
    ],
  },
]

/** The catalogue without the pages whose tabs are always in sight. */
export function moreSections(): PanelNavGroup[] {
  return keepItems(CATALOGUE, item => !TAB_ROOTS.includes(item.route))
}

/** The rows with `text` in their label or description, in their groups. A blank text keeps all. */
export function searchSections(text: string): PanelNavGroup[] {
  return keepItems(moreSections(), item => matchesSearch(`${item.label} ${item.description}`, text))
}

function keepItems(groups: readonly PanelNavGroup[], isKept: (item: PanelNavItem) => boolean) {
  return groups.map(group => ({ ...group, items: group.items.filter(isKept) })).filter(({ items }) => items.length > 0)
}
