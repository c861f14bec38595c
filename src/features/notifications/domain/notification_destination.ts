import type { AppNotification } from '~/core/notifications/app_notification'
import { NOTIFICATIONS_LOCATION, notificationLocation } from '~/core/push/notification_location'

/** The page that a row of the list opens; null where that would be the list itself. */
export function notificationDestination({ href, targetType, targetId }: AppNotification, panelUrl: string) {
  const location = notificationLocation({ href, targetType: targetType ?? '', targetId: targetId ?? '' }, panelUrl)
  return location === NOTIFICATIONS_LOCATION ? null : location
}
