export const NO_SECTION = 'none'

/** The parts of the panel that a ticket can concern, by their routes, in the order in which they are offered. */
export const TICKET_SECTIONS: ReadonlyMap<string, string> = new Map([
  [NO_SECTION, 'هیچ‌کدام'],
  ['/', 'نمای کلی'],
  ['/content-calendar', 'تقویم محتوا'],
  ['/video-library', 'کتابخانه ویدیو'],
  ['/post-studio', 'پست‌ساز'],
  ['/ai-tools', 'ابزارهای هوش مصنوعی'],
  ['/ai-portrait', 'پرتره هوش مصنوعی'],
  ['/filing', 'فایلینگ'],
  ['/listings', 'فایل‌ها و آگهی‌ها'],
  ['/listing-studio', 'استودیو آگهی'],
  ['/listing-tour-3d', 'تور مجازی ملک'],
  ['/social-accounts', 'شبکه‌های اجتماعی'],
  ['/leads', 'سرنخ‌ها'],
  ['/contacts', 'مخاطبان'],
  ['/website', 'پروفایل شخصی در وب‌سایت'],
  ['/business-card', 'کارت ویزیت آنلاین'],
  ['/reviews', 'نظرات مشتریان'],
  ['/brand', 'تنظیمات برند'],
  ['/billing', 'صورت‌حساب و اعتبار'],
  ['/notifications', 'اعلان‌ها و پشتیبانی'],
  ['/support-tickets', 'تیکت به پشتیبانی'],
  ['/guide', 'راهنمای پنل و سوالات متداول'],
])

/** A section that this version does not know is shown by its key. */
export const sectionLabel = (section: string): string => TICKET_SECTIONS.get(section) ?? section
