export { notificationsControllerProvider } from './data/notifications_controller'
export { UnreadBadge, UnreadCountPill } from './presentation/unread_badge'
