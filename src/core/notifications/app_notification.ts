import * as json from '../network/json'

const NotificationKind = json.oneOf(['content', 'lead', 'billing', 'system', 'social', 'filing', 'unknown'], 'unknown')
export type NotificationKind = json.Type<typeof NotificationKind>

/** One entry of the agent's inbox on the server. */
export const AppNotification = json.model({
  id: json.text,
  kind: NotificationKind.or('system'),
  title: json.text.or(''),
  body: json.text.or(''),
  href: json.text.or(''),
  read: json.bool.or(false),
  important: json.bool.or(false),
  /** As the server sent it: it may not be a date. */
  createdAt: json.text,
  targetType: json.text.orNull,
  targetId: json.text.orNull,
})
export type AppNotification = json.Type<typeof AppNotification>
