import { refuse, signedIn, site } from '../api'
import { agentPage, inactivePage } from '../profile/agent_page'
import { qrPng } from '../profile/qr_png'
import { requireFeature } from './plan'

export const publicPageRoutes = site()
  .get('/v1/me/business-card/qr', c => {
    const { slug } = requireFeature(signedIn(c), 'business_card').profile
    if (!slug) refuse(409, 'no_slug', 'ابتدا نام خود را در پروفایل ذخیره کنید')
    return c.body(qrPng(new URL(`/agent/${slug}`, c.req.url).href), 200, { 'content-type': 'image/png' })
  })
  .get('/agent/:slug', c => {
    const profile = c.env.accounts.find(({ profile }) => profile.slug === c.req.param('slug'))?.profile
    return profile?.is_published ? c.html(agentPage(profile)) : c.html(inactivePage(), 404)
  })
