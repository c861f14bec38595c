import { api, ok, signedIn } from '../api'
import { socialAccountsOf } from '../seeds/social_accounts'

export const socialAccountRoutes = api().get('/social/accounts', c => ok(c, socialAccountsOf(signedIn(c))))
