import { api, bodyOf, noContent, ok, refuse, refuseSession, signedIn, textOf } from '../api'

export const authRoutes = api()
  .post('/auth/password/login', async c => {
    const { identifier, password } = await bodyOf(c)
    const account = c.env.accounts.find(({ mobile }) => mobile === identifier)
    if (!account?.password || account.password !== password) {
      refuse(401, 'invalid_credentials', 'شماره یا رمز عبور درست نیست')
    }
    return ok(c, { ...c.env.sessions.open(account.id), is_new: false })
  })
  .post('/auth/refresh', async c => {
    const { refresh_token } = await bodyOf(c)
    return ok(c, c.env.sessions.refresh(textOf(refresh_token)) ?? refuseSession())
  })
  // With a refresh token that one session ends; without a body, all of the account's.
  .post('/auth/logout', async c => {
    const { id } = signedIn(c)
    const { refresh_token } = await bodyOf(c)
    c.env.sessions.close(pair => pair.accountId === id && (!refresh_token || pair.refreshToken === refresh_token))
    return noContent(c)
  })
