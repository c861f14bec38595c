import { perUserProvider } from '~/core/network/api_client_provider'
import { jsonList } from '~/core/network/json'
import { SocialAccount } from '../domain/social_account'

export const socialAccountsProvider = perUserProvider('/social/accounts', jsonList(SocialAccount.fromJson))
