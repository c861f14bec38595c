export { authApiProvider } from './data/auth_api'
export type { SignupGift, TermsStatus } from './domain/auth_models'
export { validateNewPassword, validateRepetition } from './domain/login_validators'
export { termsStatusProvider } from './presentation/terms_controller'
