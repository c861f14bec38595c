import IconApartment from '~icons/ic/outline-apartment'
import IconPhotoLibrary from '~icons/ic/outline-photo-library'
import IconShare from '~icons/ic/outline-share'
import IconPerson from '~icons/ic/round-person-outline'
import type { QuickStartStep } from '../panel_guide_models'

export const quickStartSteps: readonly QuickStartStep[] = [
  {
    title: '۱. پروفایل را کامل کنید',
    text: 'نام، عکس، آژانس، شهر و راه‌های تماس. هر محتوایی که ساخته می‌شود با همین اطلاعات امضا می‌شود، پس ناقص بودنش روی همه‌چیز اثر می‌گذارد.',
    href: '/onboarding',
    icon: IconPerson,
  },
  {
    title: '۲. کانال انتشار را وصل کنید',
    text: 'تا وقتی حسابی وصل نشده، پست‌ها ساخته می‌شوند ولی جایی منتشر نمی‌شوند. تلگرام و بله با ادمین‌کردن ربات زولِوان در کانال شما وصل می‌شوند.',
    href: '/social-accounts',
    icon: IconShare,
  },
  {
    title: '۳. اولین فایل را ثبت کنید',
    text: 'مشخصات ملک، قیمت و عکس‌ها را وارد کنید. می‌توانید فایل را پیش‌نویس نگه دارید و بعد از تکمیل منتشر کنید.',
    href: '/listings',
    icon: IconApartment,
  },
  {
    title: '۴. اولین پست را برنامه‌ریزی کنید',
    text: 'در پست‌ساز متن و رسانه را آماده کنید و زمان انتشار بدهید. سپس برنامه را در تقویم محتوا ببینید.',
    href: '/post-studio',
    icon: IconPhotoLibrary,
  },
]
