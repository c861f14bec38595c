import type { AppNotification } from '~/core/notifications/app_notification'
import { NOTIFICATIONS_LOCATION, notificationLocation } from '~/core/push/notification_location'
import { toPersianDigits } from '~/core/utils/number'

export function unreadCountOf(items: readonly AppNotification[]): number {
  return items.filter(item => !item.read).length
}

export function unreadBadgeLabel(count: number): string {
  return toPersianDigits(count < 100 ? count : '99+')
}

/** The page that a row of the list opens; null where that would be the list itself. */
export function notificationDestination({ href, targetType, targetId }: AppNotification, panelUrl: string) {
  const location = notificationLocation({ href, targetType: targetType ?? '', targetId: targetId ?? '' }, panelUrl)
  return location === NOTIFICATIONS_LOCATION ? null : location
}
