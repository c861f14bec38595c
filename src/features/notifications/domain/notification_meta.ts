import type { AppNotification } from '~/core/notifications/app_notification'
import { toPersianDigits } from '~/core/utils/number'

export function unreadCountOf(items: readonly AppNotification[]): number {
  return items.filter(item => !item.read).length
}

export function unreadBadgeLabel(count: number): string {
  return toPersianDigits(count < 100 ? count : '99+')
}
