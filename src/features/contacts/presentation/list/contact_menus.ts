import { isolatedPhone } from '~/core/utils/mobile'
import { toPersianDigits } from '~/core/utils/number'
import { showZConfirm } from '~/design_system/overlays/z_confirm'
import { showZMenuSheet } from '~/design_system/overlays/z_menu_sheet'
import { showZOptionSheet } from '~/design_system/overlays/z_option_sheet'
import type { Navigator } from '~/platform/navigation/navigator'
import IconBadge from '~icons/ic/outline-badge'
import IconDelete from '~icons/ic/outline-delete'
import IconEdit from '~icons/ic/outline-edit'
import IconForum from '~icons/ic/outline-forum'
import IconShare from '~icons/ic/outline-ios-share'
import IconClock from '~icons/ic/outline-schedule'
import IconSms from '~icons/ic/outline-sms'
import IconChecklist from '~icons/ic/round-checklist'
import IconDownload from '~icons/ic/round-download'
import IconEditNote from '~icons/ic/round-edit-note'
import IconHistory from '~icons/ic/round-history'
import IconAlphabet from '~icons/ic/round-sort-by-alpha'
import { CONTACT_SORTS, type ContactSort } from '../../domain/contact_filter'
import { CRM_TAGS } from '../../domain/contact_labels'
import { type Contact, contactHasName, contactTitle } from '../../domain/contact_models'
import type { Recipients } from '../../domain/message_rules'

const SORT_ICONS = [
  ['created_desc', IconClock],
  ['created_asc', IconHistory],
  ['name_asc', IconAlphabet],
  ['name_desc', IconAlphabet],
] as const

export function showSortSheet(nav: Navigator, selected: ContactSort) {
  const options = SORT_ICONS.map(([value, icon]) => ({ value, icon, label: CONTACT_SORTS[value] }))
  return showZOptionSheet(nav, { title: 'مرتب‌سازی', options, selected })
}

export function showContactMenu(nav: Navigator, contact: Contact, isBusy: boolean) {
  return showZMenuSheet(nav, {
    title: contactTitle(contact),
    subtitle: contactHasName(contact) ? isolatedPhone(contact.phone) : `بدون نام · ${CRM_TAGS[contact.crmType].label}`,
    items: [
      { value: 'result', icon: IconEditNote, label: 'ثبت نتیجهٔ تماس' },
      { value: 'sms', icon: IconSms, label: 'پیامک' },
      { value: 'detail', icon: IconBadge, label: 'پرونده و یادداشت' },
      { value: 'edit', icon: IconEdit, label: 'ویرایش مخاطب' },
      { value: 'select', icon: IconChecklist, label: 'انتخاب چندتایی' },
      { value: 'delete', icon: IconDelete, label: 'حذف مخاطب', destructive: true, enabled: !isBusy },
    ],
  })
}

export function showPageMenu(nav: Navigator, isAllowed: boolean, isBusy: boolean) {
  const enabled = isAllowed && !isBusy
  return showZMenuSheet(nav, {
    title: 'گزینه‌های مخاطبان',
    items: [
      { value: 'import', icon: IconDownload, label: 'ورود از گوشی یا فایل', enabled },
      { value: 'export', icon: IconShare, label: 'خروجی Excel', enabled },
      { value: 'history', icon: IconForum, label: 'سوابق پیامک‌ها', enabled: isAllowed },
      { value: 'select', icon: IconChecklist, label: 'انتخاب چندتایی', enabled },
    ],
  })
}

export function confirmDeletion(nav: Navigator, { all, count }: Recipients) {
  const number = toPersianDigits(count)
  return showZConfirm(nav, {
    icon: IconDelete,
    title: count === 1 ? 'حذف مخاطب' : `حذف ${number} مخاطب`,
    body: all
      ? `همهٔ ${number} مخاطبِ مطابق فیلتر فعلی، همراه با نتایج تماسشان حذف می‌شوند. این کار برگشت‌پذیر نیست.`
      : 'مخاطب و نتایج تماس ثبت‌شده‌اش حذف می‌شوند. این کار برگشت‌پذیر نیست.',
    confirmLabel: 'حذف',
    destructive: true,
  })
}
