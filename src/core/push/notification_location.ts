import { routeFromHref } from '../routing/route_from_href'
import type { PushMessage } from './push_message'

export const NOTIFICATIONS_LOCATION = '/notifications'

type Link = Pick<PushMessage, 'href' | 'targetType' | 'targetId'>

/** The page that a tapped push message or list entry opens: by its target, else by its link, else the list. */
export function notificationLocation(link: Link, panelUrl: string): string {
  return targetLocation(link) ?? routeFromHref(link.href, panelUrl) ?? NOTIFICATIONS_LOCATION
}

function targetLocation({ targetType, targetId }: Link): string | null {
  const id = encodeURIComponent(targetId)
  switch (targetType) {
    case 'lead_conversation':
      return id ? `/leads?tab=inbox&conversation=${id}` : '/leads?tab=inbox'
    case 'support_ticket':
      return id ? `/support-tickets?ticket=${id}` : '/support-tickets'
    case 'filing':
      return '/filing'
    case 'content_post':
      return '/content-calendar'
    case 'admin_gift':
    case 'billing_order':
    case 'credit_purchase':
      return '/billing'
    case 'social_account':
      return '/social-accounts'
    case 'contact':
    case 'contact_sms_request':
      return '/contacts'
    default:
      return null
  }
}
