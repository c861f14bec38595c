export { socialAccountsProvider } from './data/social_accounts_provider'
export { SocialAccount } from './domain/social_account'
