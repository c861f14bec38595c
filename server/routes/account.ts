import { api, bodyOf, now, ok, refuse, signedIn } from '../api'
import { updateProfile } from '../profile/update_profile'
import { type Account, TERMS_VERSION } from '../seeds/account'

export const accountRoutes = api()
  .get('/me', c => ok(c, profileJson(signedIn(c))))
  .patch('/me', async c => {
    const account = signedIn(c)
    updateProfile(c.env, account, await bodyOf(c))
    return ok(c, profileJson(account))
  })
  .get('/me/onboarding', c => ok(c, onboardingJson(signedIn(c))))
  .get('/me/terms', c => ok(c, termsJson(signedIn(c))))
  .post('/me/terms', async c => {
    const account = signedIn(c)
    const { accepted, version } = await bodyOf(c)
    if (accepted !== true || version !== TERMS_VERSION)
      refuse(422, 'terms_outdated', 'متن قوانین عوض شده است؛ صفحه را تازه کنید و دوباره بخوانید')
    account.termsAcceptedAt ??= now(c)
    return ok(c, termsJson(account))
  })

export const profileJson = ({ id, profile }: Account) => ({ id, ...profile })

const termsJson = ({ termsAcceptedAt }: Account) => ({ version: TERMS_VERSION, accepted_at: termsAcceptedAt })

function onboardingJson({ profile }: Account) {
  const steps = [
    {
      id: 'profile',
      title: 'خودتان را معرفی کنید',
      isDone: Boolean(profile.full_name && profile.headline && profile.bio),
    },
    { id: 'location', title: 'محدودهٔ فعالیت', isDone: profile.city !== '' },
    { id: 'publish', title: 'انتشار صفحهٔ عمومی', isDone: profile.is_published },
  ]
  const current = steps.find(step => !step.isDone)
  return {
    completeness: Math.round((100 * steps.filter(step => step.isDone).length) / steps.length),
    steps: steps.map(({ id, title, isDone }) => ({
      id,
      title,
      description: null,
      status: isDone ? 'done' : id === current?.id ? 'current' : 'todo',
      href: '/onboarding',
    })),
  }
}
