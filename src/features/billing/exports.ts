export { billingTone } from './presentation/billing_tone'
