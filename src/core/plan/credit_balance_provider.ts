import { perUserProvider } from '../network/api_client_provider'
import { CreditBalance } from './billing_models'

/** Whoever spends credits invalidates it, so that every meter shows the charged balance. */
export const creditMeterBalanceProvider = perUserProvider('/me/credits', CreditBalance.fromJson, { autoDispose: true })
