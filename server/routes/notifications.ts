import { api, noContent, ok, paged, refuse, signedIn } from '../api'
import { giftWelcomeOf, notificationsOf } from '../seeds/notifications'
import { subscriptionOf } from '../seeds/plan'

export const notificationRoutes = api()
  .get('/notifications', c => paged(c, notificationsOf(signedIn(c))))
  .get('/notifications/unread-count', c =>
    ok(c, { count: notificationsOf(signedIn(c)).filter(({ read }) => !read).length }),
  )
  .get('/notifications/important', c =>
    ok(
      c,
      notificationsOf(signedIn(c)).filter(({ important, read }) => important && !read),
    ),
  )
  .post('/notifications/read-all', c => {
    for (const notification of notificationsOf(signedIn(c))) notification.read = true
    return noContent(c)
  })
  .post('/notifications/:id/read', c => {
    const notification = notificationsOf(signedIn(c)).find(({ id }) => id === c.req.param('id'))
    if (!notification) refuse(404, 'not_found', 'اعلان پیدا نشد')
    notification.read = true
    return noContent(c)
  })
  .get('/me/signup-gift', c => {
    const account = signedIn(c)
    const { source, planId, periodEnd } = subscriptionOf(account)
    if (source !== 'signup_gift') return ok(c, null)
    return ok(c, { plan_id: planId, expires_at: periodEnd, welcome_pending: giftWelcomeOf(account).isPending })
  })
  .post('/me/signup-gift/welcome-seen', c => {
    giftWelcomeOf(signedIn(c)).isPending = false
    return noContent(c)
  })
