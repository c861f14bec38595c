import { refuse, signedIn, site } from '../api'
import { agentPage, inactivePage } from '../profile/agent_page'
import { qrPng } from '../profile/qr_png'
import { publicPageUrl } from '../seeds/account'
import { requireFeature } from './plan'

export const publicPageRoutes = site()
  .get('/v1/me/business-card/qr', c => {
    const account = requireFeature(signedIn(c), 'business_card')
    if (!account.profile.slug) refuse(409, 'no_slug', 'ابتدا نام خود را در پروفایل ذخیره کنید')
    return c.body(qrPng(publicPageUrl(account)), 200, { 'content-type': 'image/png' })
  })
  .get('/agent/:slug', c => {
    const profile = c.env.accounts.find(({ profile }) => profile.slug === c.req.param('slug'))?.profile
    return profile?.is_published ? c.html(agentPage(profile)) : c.html(inactivePage(), 404)
  })
