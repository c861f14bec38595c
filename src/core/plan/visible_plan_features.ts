import type { PlanFeature } from './billing_models'

const HIDDEN_KEYS = ['sms_outreach', 'newsletter']
const smsMention = /پیامک|SMS/i
const CRM_LINE: PlanFeature = { key: 'crm', title: 'CRM سبک با ربات تلگرام و ربات بله', hint: null }

/** The lines of a plan that its card shows. */
export function visiblePlanFeatures(features: readonly PlanFeature[]): PlanFeature[] {
  return features
    .filter(({ key, title }) => (key === null ? !smsMention.test(title) : !HIDDEN_KEYS.includes(key)))
    .map(line => (line.key === 'crm' ? CRM_LINE : line))
}
