export { creditMeterBalanceProvider as billingCreditsProvider } from '~/core/plan/credit_balance_provider'
