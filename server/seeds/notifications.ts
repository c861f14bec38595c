import { HOUR_MS, isoTime, MINUTE_MS } from '../store'
import { perAccount } from './account'

/** As "/notifications" sends it. */
export interface Notification {
  id: string
  kind: string
  title: string
  body: string
  href: string
  read: boolean
  important: boolean
  created_at: string
  target_type: string | null
  target_id: string | null
}

export const BLANK_NOTIFICATION = {
  kind: 'system',
  title: '',
  body: '',
  href: '',
  read: false,
  important: false,
  target_type: null,
  target_id: null,
}

type Sample = [kind: string, title: string, body: string, rest?: Partial<Notification>]

// biome-ignore format: one row a sample
const RECURRING: Sample[] = [
  ['lead', 'پیام تازه از علی رضایی', 'سلام، اون آپارتمان ۹۵ متری پونک هنوز هست؟', { target_type: 'lead_conversation' }],
  ['filing', '۱۲ فایل جدید در محله‌های شما', 'پونک، شهرک غرب و مرزداران', { target_type: 'filing' }],
  ['content', 'ویدیوی شما آماده شد', 'ویدیوی معرفی آپارتمان شهرک غرب در کتابخانه است.', { href: '/video-library' }],
  ['social', 'پست در تلگرام منتشر نشد', 'ربات زولِوان دیگر ادمین کانال شما نیست. اتصال را بررسی کنید.', { target_type: 'social_account' }],
  ['lead', 'یادآوری تماس با نگار محمدی', '', { target_type: 'contact' }],
  ['content', 'پست زمان‌بندی‌شده منتشر شد', '«پنج نکته پیش از خرید آپارتمان» در کانال شما منتشر شد.', { target_type: 'content_post' }],
  ['lead', 'پیام تازه از سمیرا کاظمی', 'پنج‌شنبه عصر می‌شه بیایم بازدید؟', { target_type: 'lead_conversation' }],
]

// biome-ignore format: one row a sample
const LATEST: Sample[] = [
  ...RECURRING.slice(0, 3),
  ['system', 'رمز عبورتان را به کسی ندهید', 'پشتیبانی زولِوان هرگز رمز عبور یا کد ورود شما را نمی‌پرسد.'],
  ['billing', 'خرید اعتبار تأیید شد', '۱,۵۰۰ اعتبار به حساب شما اضافه شد.', { target_type: 'credit_purchase' }],
  ['system', 'به‌روزرسانی سرورها در بامداد جمعه', 'پنل از ساعت ۲ تا ۳ بامداد در دسترس نیست.', { important: true }],
  ['system', 'پشتیبانی به تیکت شما پاسخ داد', 'مشکل بارگذاری عکس برطرف شد.', { target_type: 'support_ticket', target_id: 'ticket-2' }],
  ['promo', 'یک همکار را دعوت کنید', 'با هر معرفی، اعتبار هدیه بگیرید.', { href: '/billing' }],
]

const UNREAD = 4

/** Newest first. None is both important and unread: that would raise a dialog at every start. */
export const notificationsOf = perAccount(({ persona }, clock): Notification[] => {
  if (persona === 'newcomer') return []
  const older = Array.from({ length: 37 }, (_, index) => RECURRING[(index + 3) % RECURRING.length] as Sample)
  return [...LATEST, ...(persona === 'main' ? older : [])].map(([kind, title, body, rest], index) => ({
    ...BLANK_NOTIFICATION,
    id: `${persona}-${index + 1}`,
    kind,
    title,
    body,
    read: index >= UNREAD,
    created_at: isoTime(clock.now() - 6 * MINUTE_MS - index ** 2 * 0.45 * HOUR_MS),
    ...rest,
  }))
})

export const giftWelcomeOf = perAccount(() => ({ isPending: true }))
